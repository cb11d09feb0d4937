import * as Haptics from 'expo-haptics';

/** A phone that can't buzz stays still. */
const feel = (kind: Haptics.NotificationFeedbackType) =>
  void Haptics.notificationAsync(kind).catch(() => undefined);

export const feelSuccess = (): void => feel(Haptics.NotificationFeedbackType.Success);
export const feelFailure = (): void => feel(Haptics.NotificationFeedbackType.Error);
