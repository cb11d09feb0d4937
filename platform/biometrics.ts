import { authenticateAsync, hasHardwareAsync, isEnrolledAsync } from 'expo-local-authentication';

/** Whether the phone can tell its owner by finger or face. */
export async function biometricsReady(): Promise<boolean> {
  return (await hasHardwareAsync()) && (await isEnrolledAsync());
}

/** The system's own question, which also takes the phone's PIN; false when it was refused or left. */
export async function confirmOwner(prompt: string): Promise<boolean> {
  return (await authenticateAsync({ promptMessage: prompt })).success;
}
