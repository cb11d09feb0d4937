import { Text } from 'react-native';
import { type Palette, spacing, tintOn, touch, type } from './theme/theme';
import { Touch } from './touch';

interface CardLinkProps {
  palette: Palette;
  text: string;
  /** Says more than there is room for. */
  label?: string;
  onPress: () => void;
}

/** The word at the end of a card's title that adds something to the card or opens all of it. */
export function CardLink({ palette, text, label = text, onPress }: CardLinkProps) {
  return (
    <Touch
      aria-label={label}
      onPress={onPress}
      style={({ pressed }) => ({
        minWidth: touch.min,
        minHeight: touch.min,
        // The word stands in line with the card's content, the room for the thumb reaches to the card's edge.
        marginRight: -spacing.md,
        marginLeft: 'auto',
        paddingHorizontal: spacing.md,
        justifyContent: 'center',
        opacity: pressed ? 0.6 : 1,
      })}
    >
      <Text style={[type.label, { color: tintOn(palette, palette.primary) }]}>{text}</Text>
    </Touch>
  );
}
