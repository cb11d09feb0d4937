interface SvgPictureProps {
  svg: string;
  size: number;
}

/** As an image: nothing that the text may hold can run. */
export const SvgPicture = ({ svg, size }: SvgPictureProps) => (
  <img
    alt=""
    src={`data:image/svg+xml,${encodeURIComponent(svg)}`}
    width={size}
    height={size}
    style={{ display: 'block' }}
  />
);
