import * as Haptics from 'expo-haptics';

/** A short buzz that confirms or refuses; a phone without one stays still. */
export function buzz(kind: 'success' | 'warning' | 'error' | 'tap'): void {
  const done =
    kind === 'tap'
      ? Haptics.selectionAsync()
      : Haptics.notificationAsync(
          {
            success: Haptics.NotificationFeedbackType.Success,
            warning: Haptics.NotificationFeedbackType.Warning,
            error: Haptics.NotificationFeedbackType.Error,
          }[kind],
        );
  done.catch(() => undefined);
}
