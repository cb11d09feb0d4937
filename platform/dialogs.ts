import { Alert } from 'react-native';

export interface DialogAnswer<Value extends string> {
  value: Value;
  label: string;
  kind?: 'default' | 'cancel' | 'destructive';
}

/** Nobody has read the question so soon: it is the second tap on the button that asks, and the question comes back. */
const SECOND_TAP_MS = 400;

/** A question with its answers as buttons; null when the member leaves without choosing. */
export function ask<Value extends string>(
  title: string,
  message: string | undefined,
  answers: DialogAnswer<Value>[],
): Promise<Value | null> {
  return new Promise((resolve) => {
    const show = () => {
      const shownAt = Date.now();
      const answer = (value: Value) => (Date.now() < shownAt + SECOND_TAP_MS ? show() : resolve(value));
      Alert.alert(
        title,
        message,
        answers.map(({ value, label, kind }) => ({ text: label, style: kind, onPress: () => answer(value) })),
        { cancelable: true, onDismiss: () => resolve(null) },
      );
    };
    show();
  });
}
