import {
  PixelRatio as PlainPixelRatio,
  Text as PlainText,
  TextInput as PlainTextInput,
  StyleSheet,
  type TextInputProps,
  type TextProps,
} from 'react-native';
import { settings } from './settings';

export * from 'react-native';

/** A browser has no text size of the device: here the address gives one, and it grows text as a phone does. */
function scaled({ allowFontScaling = true, maxFontSizeMultiplier, style }: TextProps | TextInputProps) {
  const { fontSize = 14, lineHeight } = StyleSheet.flatten(style) ?? {};
  const factor = allowFontScaling ? Math.min(settings.text, maxFontSizeMultiplier ?? settings.text) : 1;
  return factor === 1
    ? style
    : [
        style,
        { fontSize: fontSize * factor },
        lineHeight !== undefined && { lineHeight: lineHeight * factor },
      ];
}

export const PixelRatio = { ...PlainPixelRatio, get: PlainPixelRatio.get, getFontScale: () => settings.text };
export const Text = (props: TextProps) => <PlainText {...props} style={scaled(props)} />;
export const TextInput = (props: TextInputProps) => <PlainTextInput {...props} style={scaled(props)} />;
