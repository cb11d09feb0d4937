import type { Device, Item } from '../device';
import type { ExpoClasses } from './expo-classes';
import type { System } from './system';

/** Camera, library, documents and paper: what the member takes or picks is copied into the app's cache. */
export function mediaModules(
  expo: ExpoClasses,
  device: Device,
  { permission, cache, newId, bytesOf, inOtherApp }: System,
) {
  const camera = permission('CAMERA');

  function keep(folder: string, { name, bytes }: Pick<Item, 'name' | 'bytes'>) {
    const path = `${cache}/${folder}/${newId()}.${name.split('.').at(-1)}`;
    device.files.set(`${cache}/${folder}`, null);
    device.files.set(path, bytesOf(bytes));
    return `file://${path}`;
  }
  const pictureOf = (item: Item, { base64 = false } = {}) => ({
    uri: keep('ImagePicker', item),
    assetId: null,
    type: item.type.startsWith('video/') ? 'video' : 'image',
    width: item.width ?? 1200,
    height: item.height ?? 1600,
    fileName: item.name,
    fileSize: item.bytes.length,
    mimeType: item.type,
    duration: item.type.startsWith('video/') ? 4000 : null,
    exif: null,
    base64: base64 ? bytesOf(item.bytes).toString('base64') : null,
  });
  const chosen = (items: Item[], options?: { base64?: boolean }) =>
    items.length > 0
      ? { canceled: false, assets: Array.from(items, (item) => pictureOf(item, options)) }
      : { canceled: true, assets: null };
  const next = (most: number) => device.nextItems.splice(0, most || Number.POSITIVE_INFINITY);
  const howMany = ({ allowsMultipleSelection = false, selectionLimit = 0 }) =>
    allowsMultipleSelection ? selectionLimit : 1;

  let isPickerOpen = false;
  /** A second one that is asked for meanwhile is as if the member had left it at once. */
  async function pick(items: () => Item[], options?: { base64?: boolean }) {
    if (isPickerOpen) return chosen([]);
    isPickerOpen = true;
    try {
      return await inOtherApp(() => chosen(items(), options));
    } finally {
      isPickerOpen = false;
    }
  }
  let isDocumentPickerOpen = false;

  return {
    ExponentImagePicker: expo.module({
      getCameraPermissionsAsync: camera.read,
      requestCameraPermissionsAsync: camera.ask,
      async launchCameraAsync(options: { base64?: boolean }) {
        if (!(await camera.ask()).granted) {
          throw expo.failure('ERR_MISSING_CAMERA_PERMISSION', 'Missing camera permission');
        }
        return pick(() => next(1), options);
      },
      launchImageLibraryAsync: (options: Parameters<typeof howMany>[0] & { base64?: boolean }) =>
        pick(() => next(howMany(options)), options),
      async getPendingResultAsync() {
        const items = device.unclaimedItems.splice(0);
        return items.length > 0 ? chosen(items) : null;
      },
    }),
    ExpoDocumentPicker: expo.module({
      async getDocumentAsync({ multiple = false }) {
        if (isDocumentPickerOpen)
          throw expo.failure(
            'ERR_PICKING_IN_PROGRESS',
            'Different document picking in progress. Await other document picking first.',
          );
        isDocumentPickerOpen = true;
        return inOtherApp(() => {
          isDocumentPickerOpen = false;
          const items = next(multiple ? 0 : 1);
          if (items.length === 0) return { canceled: true, assets: null };
          const assets = Array.from(items, (item) => ({
            uri: keep('DocumentPicker', item),
            name: item.name,
            size: item.bytes.length,
            mimeType: item.type,
            lastModified: Date.now(),
          }));
          return { canceled: false, assets };
        });
      },
    }),
    ExpoCamera: expo.module({
      getCameraPermissionsAsync: camera.read,
      requestCameraPermissionsAsync: camera.ask,
      isModernBarcodeScannerAvailable: false,
      toggleRecordingAsyncAvailable: false,
    }),
    ExpoPrint: expo.module({
      print: (options: object) => inOtherApp(() => void device.printed.push(options)),
      async printToFileAsync({ html = '' }) {
        const uri = keep('Print', { name: 'page.pdf', bytes: bytesOf(`%PDF-1.4\n${html}`) });
        return { uri, numberOfPages: 1 };
      },
    }),
  };
}
