import type { ReactNode } from 'react';
import { Modal } from 'react-native';
import { useReducedMotion } from '@/platform/reduced-motion';

interface WholeScreenProps {
  /** Names it to the screen reader. */
  label: string;
  /** How it comes; it stands there at once for those who want no motion. */
  comes?: 'slide' | 'fade';
  /** By "back" too. */
  onClose: () => void;
  children: ReactNode;
}

/** Lies over everything, the phone's own bars included. */
export function WholeScreen({ label, comes = 'slide', onClose, children }: WholeScreenProps) {
  return (
    <Modal
      visible
      animationType={useReducedMotion() ? 'none' : comes}
      aria-label={label}
      onRequestClose={onClose}
      statusBarTranslucent
      navigationBarTranslucent
    >
      {children}
    </Modal>
  );
}
