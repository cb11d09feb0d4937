import { type Device, inManifest, type Permission } from './device';
import type { Engine } from './engine';
import type { System } from './modules/system';

interface State {
  granted: boolean;
  isAnswered: boolean;
  canAskAgain: boolean;
}

interface Surroundings {
  /** The system's question comes over the app, and goes again. */
  cover: () => Promise<void>;
  /** The manifest doesn't name the permission. */
  onMissing: (name: Permission) => void;
}

/** What the system lets the app do, and how it asks the member. */
export function createPermissions(
  device: Device,
  inside: Engine['inside'],
  { cover, onMissing }: Surroundings,
): System['permission'] {
  function stateOf(name: Permission): State {
    const named = inManifest(name);
    if (!named) onMissing(name);
    const granted = named && device.allowed.has(name);
    const refusals = device.refusals.get(name) ?? 0;
    return { granted, isAnswered: granted || refusals > 0, canAskAgain: granted || (named && refusals < 2) };
  }

  async function ask(name: Permission) {
    const { granted, canAskAgain } = stateOf(name);
    // Also when all is answered already the app leaves the front for a moment.
    await cover();
    if (!granted && canAskAgain) {
      if (device.refused.has(name)) device.refusals.set(name, (device.refusals.get(name) ?? 0) + 1);
      else device.allowed.add(name);
    }
    return stateOf(name);
  }

  return (name) => ({
    read: inside(answerOf, () => stateOf(name)),
    ask: inside(answerOf, () => ask(name)),
  });
}

/** A permission's state as Expo's modules tell it. */
function answerOf(find: () => State | Promise<State>) {
  return async () => {
    const { granted, isAnswered, canAskAgain } = await find();
    const refused = isAnswered ? ('denied' as const) : ('undetermined' as const);
    const status = granted ? ('granted' as const) : refused;
    return { status, granted, canAskAgain, expires: 'never' as const };
  };
}
