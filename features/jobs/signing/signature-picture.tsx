import { Image, StyleSheet, View } from 'react-native';
import { radius } from '@/ui';

/** A signature as it was captured: black on white, in the dark as well. */
export function SignaturePicture({ data, label }: { data: string; label: string }) {
  return (
    <View style={styles.paper}>
      <Image source={{ uri: data }} aria-label={label} resizeMode="contain" style={styles.signature} />
    </View>
  );
}

const styles = StyleSheet.create({
  paper: { height: 96, overflow: 'hidden', borderRadius: radius.sm, backgroundColor: '#ffffff' },
  signature: { width: '100%', height: '100%' },
});
