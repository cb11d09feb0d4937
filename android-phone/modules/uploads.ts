import type { PhoneParts } from '../phone';
import type { Request } from './signal';

type Header = [name: string, value: string];

/** A part of a form: a text, or a file on the phone. */
interface Part {
  headers: Header[];
  string?: string;
  uri?: string;
}

const EDGE = 'edge-of-a-part';
const FORM: Header = ['content-type', `multipart/form-data; boundary=${EDGE}`];

/** React Native's own requests, with which the app sends forms. */
export function uploadModule({ device, signal, emit }: PhoneParts) {
  const requests = new Map<number, Request>();

  function contentOf({ string = '', uri }: Part): Buffer {
    if (!uri) return Buffer.from(string);
    const file = device.files.get(decodeURIComponent(uri.replace('file://', '')));
    if (!file) throw new Error(`Could not retrieve file for uri ${uri}`);
    return file;
  }

  function toBody(parts: Part[]): Buffer {
    const each = parts.flatMap((part) => {
      const head = part.headers.map(([name, value]) => `${name}: ${value}\r\n`).join('');
      return [Buffer.from(`--${EDGE}\r\n${head}\r\n`), contentOf(part), Buffer.from('\r\n')];
    });
    return Buffer.concat([...each, Buffer.from(`--${EDGE}--\r\n`)]);
  }

  async function send(id: number, begin: () => Request) {
    try {
      const request = begin();
      requests.set(id, request);
      const { status, headers, url, body } = await request.answer;
      emit('didReceiveNetworkResponse', [id, status, Object.fromEntries(headers), url]);
      emit('didReceiveNetworkData', [id, body.toString()]);
      emit('didCompleteNetworkResponse', [id, null, false]);
    } catch (error) {
      emit('didCompleteNetworkResponse', [id, String(error), false]);
    }
  }

  return {
    addListener: () => undefined,
    removeListeners: () => undefined,
    sendRequest: (
      method: string,
      url: string,
      id: number,
      headers: Header[],
      { formData }: { formData: Part[] },
    ) => void send(id, () => signal.send(method, url, [...headers, FORM], toBody(formData))),
    abortRequest: (id: number) => requests.get(id)?.cancel(),
  };
}
