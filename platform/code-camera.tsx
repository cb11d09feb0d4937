import { requireOptionalNativeModule } from 'expo';
import { lazy, Suspense } from 'react';
import { StyleSheet } from 'react-native';

/** Without a camera that reads codes, the member types them. */
export const hasCodeCamera = true;

/** Loaded when it is first needed: an app that was updated over the air may run in a build without it. */
const View = lazy(async () => ({ default: (await import('expo-camera')).CameraView }));

/** Asks for the camera unless that is settled. */
export async function allowCodeCamera(): Promise<'open' | 'denied' | 'unavailable'> {
  if (!requireOptionalNativeModule('ExpoCamera')) return 'unavailable';
  try {
    const { Camera } = await import('expo-camera');
    return (await Camera.requestCameraPermissionsAsync()).granted ? 'open' : 'denied';
  } catch {
    return 'unavailable';
  }
}

interface CodeCameraProps {
  /** Called for every picture that holds a code. */
  onRead: (text: string) => void;
}

/** The back camera's picture over its whole parent. */
export const CodeCamera = ({ onRead }: CodeCameraProps) => (
  <Suspense>
    <View
      facing="back"
      style={StyleSheet.absoluteFill}
      barcodeScannerSettings={{
        barcodeTypes: ['qr', 'ean13', 'ean8', 'code128', 'code39', 'upc_a', 'upc_e'],
      }}
      onBarcodeScanned={({ data }) => onRead(data)}
    />
  </Suspense>
);
