import { SvgXml } from 'react-native-svg';

interface SvgPictureProps {
  /** A complete SVG document. */
  svg: string;
  size: number;
}

/** A square picture that came as text; whatever stands around it says what it shows. */
export const SvgPicture = ({ svg, size }: SvgPictureProps) => <SvgXml xml={svg} width={size} height={size} />;
