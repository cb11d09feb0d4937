import { Alert } from 'react-native';

export interface DialogAnswer<Value extends string> {
  value: Value;
  label: string;
  kind?: 'default' | 'cancel' | 'destructive';
}

/** A question with its answers as buttons; null when the member leaves without choosing. */
export function ask<Value extends string>(
  title: string,
  message: string | undefined,
  answers: DialogAnswer<Value>[],
): Promise<Value | null> {
  return new Promise((resolve) => {
    Alert.alert(
      title,
      message,
      answers.map(({ value, label, kind }) => ({ text: label, style: kind, onPress: () => resolve(value) })),
      { cancelable: true, onDismiss: () => resolve(null) },
    );
  });
}
