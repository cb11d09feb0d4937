import { expect, inject, onTestFinished } from 'vitest';
import { BACKEND_KEY } from '@/data/config';
import { SESSION_KEY } from '@/data/session/secure-session-storage';
import { connectSandbox, type TestMember } from '@/sandbox/testing';
import { type Device, newDevice } from './device';
import { handsOn } from './hands';
import { type StartOptions, startPhone } from './phone';

/** The service that all these tests share. */
export const sandbox = connectSandbox(inject('sandbox'));

/**
 * Opens the app and gives hands to use it. A test in which it threw, or asked for a native module that isn't
 * there, has failed, whatever the test looked at.
 */
export function openApp(device: Device, options?: StartOptions) {
  const phone = startPhone(device, inject('script'), options);
  onTestFinished(() => {
    phone.end();
    expect({ errors: phone.log.errors, missing: [...phone.log.missing] }).toEqual({
      errors: [],
      missing: [],
    });
  });
  return { ...phone, ...handsOn(phone) };
}

/** A phone on which the member has signed in before. */
export async function phoneOf({ email, password }: Pick<TestMember, 'email' | 'password'>): Promise<Device> {
  const answer = await fetch(`${sandbox.url}/auth/v1/token?grant_type=password`, {
    method: 'POST',
    headers: { apikey: BACKEND_KEY },
    body: JSON.stringify({ email, password }),
  });
  const device = newDevice();
  device.secrets.set(SESSION_KEY, await answer.text());
  return device;
}
