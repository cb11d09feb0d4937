import type { Device } from '../device';
import type { ExpoClasses } from './expo-classes';
import type { Answer, Request } from './signal';
import type { System } from './system';

/** Requests of the app's `fetch`, and word of the signal's coming and going. */
export function networkModules(expo: ExpoClasses, device: Device, { signal, bytesOf }: System) {
  class NativeResponse extends expo.SharedObject {
    answer?: Answer;
    readonly bodyUsed = false;
    readonly redirected = false;
    get status() {
      return this.answer?.status ?? -1;
    }
    get statusText() {
      return this.answer?.statusText ?? '';
    }
    get url() {
      return this.answer?.url ?? '';
    }
    get _rawHeaders() {
      return Array.from(this.answer?.headers ?? [], ([name, value]) => [name, value]);
    }
    async startStreaming() {
      return new Uint8Array(this.answer?.body ?? []);
    }
    cancelStreaming() {}
    async arrayBuffer() {
      return (await this.startStreaming()).buffer;
    }
    async text() {
      return this.answer?.body.toString() ?? '';
    }
  }

  interface Options {
    method: string;
    headers: [string, string][];
  }

  class NativeRequest extends expo.SharedObject {
    private request?: Request;
    constructor(private readonly response: NativeResponse) {
      super();
    }
    async start(url: string, { method, headers }: Options, body: Uint8Array | null) {
      this.request = signal.send(method, url, headers, body ? bytesOf(body) : undefined);
      try {
        this.response.answer = await this.request.answer;
      } catch (error) {
        throw expo.failure('ERR_FETCH', `fetch failed: ${error}`);
      }
    }
    cancel() {
      this.request?.cancel();
    }
  }

  const state = () => ({
    type: device.online ? 'WIFI' : 'NONE',
    isConnected: device.online,
    isInternetReachable: device.online,
  });
  const ExpoNetwork = expo.module({ getNetworkStateAsync: async () => state() });
  return {
    ExpoFetchModule: expo.module({ NativeRequest, NativeResponse }),
    ExpoNetwork,
    tellSignal: () => ExpoNetwork.emit('onNetworkStateChanged', state()),
  };
}
