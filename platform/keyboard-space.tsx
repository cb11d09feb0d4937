import { type ComponentRef, type ReactNode, useRef, useState } from 'react';
import { KeyboardAvoidingView, type StyleProp, View, type ViewStyle } from 'react-native';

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
