import { type Shot, takeLeftShot } from '@/platform/camera';
import { keepValue } from '../kept-value';

/** What the camera was opened for. The system may end the app to make room for it, and forget everything. */
interface CameraErrand {
  userId: string;
  /** Names the place that wants the shot: the form or section, and its record. */
  record: string;
  /** The page on which that place is. */
  page: string;
  note: unknown;
  /** What the file is called when the camera doesn't say. */
  name: string;
  /** Taken, and not handed over yet. */
  shot?: Shot;
}

export const cameraErrand = keepValue<CameraErrand | null>('camera-errand', null);

/** On the phone before the camera opens. */
export async function noteErrand(errand: CameraErrand): Promise<void> {
  cameraErrand.edit(() => errand);
  await cameraErrand.save();
}

export const forgetErrand = (): void => cameraErrand.edit(() => null);

/** Takes over what was shot for the member while the app was gone, and gives the page that waits for it. */
export async function findLeftShot(userId: string): Promise<string | null> {
  const shot = await takeLeftShot().catch(() => null);
  await cameraErrand.load();
  if (shot) cameraErrand.edit((errand) => errand && { ...errand, shot });
  const errand = cameraErrand.now();
  return errand?.shot && errand.userId === userId ? errand.page : null;
}

/** Hands the shot over, to one place only. */
export function claimShot(userId: string, record: string): (CameraErrand & { shot: Shot }) | null {
  const errand = cameraErrand.now();
  if (!errand?.shot || errand.userId !== userId || errand.record !== record) return null;
  forgetErrand();
  return { ...errand, shot: errand.shot };
}
