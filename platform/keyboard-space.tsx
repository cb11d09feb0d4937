import { type ComponentRef, type ReactNode, useRef, useState, useSyncExternalStore } from 'react';
import { Keyboard, KeyboardAvoidingView, type StyleProp, View, type ViewStyle } from 'react-native';

export interface KeyboardSpaceProps {
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

/** Fills its place and gives up the part that the keyboard covers. */
export function KeyboardSpace({ style, children }: KeyboardSpaceProps) {
  const place = useRef<ComponentRef<typeof View>>(null);
  const [top, setTop] = useState(0);
  return (
    <View
      ref={place}
      style={[{ flex: 1 }, style]}
      onLayout={() => place.current?.measureInWindow((_x, y) => setTop(y))}
    >
      <KeyboardAvoidingView behavior="padding" keyboardVerticalOffset={top} style={{ flex: 1 }}>
        {children}
      </KeyboardAvoidingView>
    </View>
  );
}

function watchKeyboard(listener: () => void) {
  const changes = ['keyboardDidShow', 'keyboardDidHide'] as const;
  const subscriptions = changes.map((change) => Keyboard.addListener(change, listener));
  return () => {
    for (const subscription of subscriptions) subscription.remove();
  };
}

/** Whether the keyboard lies over the bottom of the screen, and the system's buttons with it. */
export const useKeyboardIsOpen = (): boolean =>
  useSyncExternalStore(watchKeyboard, () => Keyboard.isVisible());
