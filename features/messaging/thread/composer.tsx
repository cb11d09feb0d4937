import { type ReactNode, useState } from 'react';
import { ActivityIndicator, StyleSheet, TextInput, View } from 'react-native';
import {
  controlEdge,
  Icon,
  PageFooter,
  type Palette,
  radius,
  type Submit,
  spacing,
  Touch,
  tintOn,
  touch,
  type,
} from '@/ui';

interface ComposerProps<Input> {
  palette: Palette;
  text: string;
  placeholder: string;
  onChange: (text: string) => void;
  submit: Submit<Input>;
  /** Is called as it sets off. */
  onSend: () => void;
  /** Null while there is nothing to send, or no way for it. */
  input: Input | null;
  /** Stand above, beside and below the text. */
  above?: ReactNode;
  beside?: ReactNode;
  below?: ReactNode;
}

/** Where the next message of a conversation is written. */
export function Composer<Input>(props: ComposerProps<Input>) {
  const { palette, text, placeholder, onChange, submit, onSend, input, above, beside, below } = props;
  const [focused, setFocused] = useState(false);
  const accent = tintOn(palette, palette.primary);
  function send() {
    if (input === null) return;
    onSend();
    submit.send(input);
  }
  return (
    <PageFooter palette={palette}>
      {above}
      <View style={styles.row}>
        {beside}
        <TextInput
          aria-label={placeholder}
          placeholder={placeholder}
          placeholderTextColor={palette.mutedForeground}
          selectionColor={accent}
          multiline
          value={text}
          onChangeText={onChange}
          onFocus={() => setFocused(true)}
          onBlur={() => setFocused(false)}
          style={[
            type.body,
            styles.input,
            {
              color: palette.foreground,
              backgroundColor: palette.card,
              borderColor: focused ? accent : controlEdge(palette),
              outlineColor: accent,
              outlineWidth: focused ? 1 : 0,
            },
          ]}
        />
        <Touch
          aria-label={submit.label}
          busy={submit.busy}
          disabled={input === null}
          onPress={send}
          style={({ pressed }) => [
            styles.send,
            { backgroundColor: palette.primary, opacity: input === null ? 0.4 : pressed ? 0.85 : 1 },
          ]}
        >
          {submit.busy ? (
            <ActivityIndicator color={palette.primaryForeground} />
          ) : (
            <Icon name="arrow-up" size={22} color={palette.primaryForeground} />
          )}
        </Touch>
      </View>
      {below}
    </PageFooter>
  );
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'flex-end', gap: spacing.sm },
  input: {
    flex: 1,
    minWidth: 0,
    minHeight: touch.min,
    maxHeight: 120,
    paddingHorizontal: spacing.md,
    paddingVertical: 11,
    borderWidth: 1,
    borderRadius: radius.lg,
    outlineStyle: 'solid',
    textAlignVertical: 'top',
  },
  send: {
    width: touch.min,
    height: touch.min,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: touch.min / 2,
  },
});
