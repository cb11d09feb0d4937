import { type ReactNode, type Ref, useState } from 'react';
import { Text, TextInput, type TextInputInstance, type TextInputProps, View } from 'react-native';
import { type Palette, radius, spacing, tintOn, touch, type } from './theme';

export interface FieldProps extends Omit<TextInputProps, 'ref'> {
  ref?: Ref<TextInputInstance>;
  label: string;
  /** Stands at the end of the label's line. */
  labelAccessory?: ReactNode;
  palette: Palette;
  hint?: string | null;
  error?: string | null;
}

/** A labelled text input; everything that it does not name goes to the input. */
export function Field({
  label,
  labelAccessory,
  palette,
  hint,
  error,
  style,
  multiline,
  onFocus,
  onBlur,
  ...input
}: FieldProps) {
  const [focused, setFocused] = useState(false);
  const accent = error ? palette.destructive : tintOn(palette, palette.primary);
  const name = <Text style={[type.label, { color: palette.foreground }]}>{label}</Text>;
  return (
    <View style={{ gap: 6 }}>
      {labelAccessory ? (
        <View style={{ flexDirection: 'row', alignItems: 'center', gap: spacing.sm }}>
          <View style={{ flex: 1 }}>{name}</View>
          {labelAccessory}
        </View>
      ) : (
        name
      )}
      <TextInput
        aria-label={label}
        accessibilityHint={error ?? hint ?? undefined}
        placeholderTextColor={palette.mutedForeground}
        selectionColor={accent}
        {...input}
        multiline={multiline}
        onFocus={(event) => {
          setFocused(true);
          onFocus?.(event);
        }}
        onBlur={(event) => {
          setFocused(false);
          onBlur?.(event);
        }}
        style={[
          type.body,
          {
            minHeight: touch.min,
            paddingHorizontal: spacing.md,
            paddingVertical: 14,
            borderWidth: 1,
            borderRadius: radius.sm,
            borderColor: error ? palette.destructive : focused ? accent : palette.input,
            backgroundColor: palette.card,
            color: palette.foreground,
            outlineStyle: 'solid',
            outlineColor: accent,
            outlineWidth: focused ? 1 : 0,
          },
          multiline && { minHeight: 96, textAlignVertical: 'top' },
          style,
        ]}
      />
      {error ? (
        <ErrorText palette={palette} message={error} />
      ) : hint ? (
        <Text style={[type.caption, { color: palette.mutedForeground }]}>{hint}</Text>
      ) : null}
    </View>
  );
}

interface ErrorTextProps {
  palette: Palette;
  /** Nothing shows while there is none. */
  message: string | null | undefined;
}

export function ErrorText({ palette, message }: ErrorTextProps) {
  if (!message) return null;
  return (
    <Text
      role="alert"
      accessibilityLiveRegion="assertive"
      style={[type.caption, { color: tintOn(palette, palette.destructive) }]}
    >
      {message}
    </Text>
  );
}
