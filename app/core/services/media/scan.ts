import { registry } from '../../runtime/page';
import { VekApi } from '../../runtime/VekApi';
import { VekApiUI } from '../../ui/VekApiUI';
import { getStyleOrClothingByCode } from '../goods/codes';

/** Called with the id of a SKU or style and its type (0 or 1). An unknown code is passed on as it was scanned. */
type OnScanned = (this: any, key: string, type: string | number, text: string) => unknown;
type Scanned = Promise<string | undefined>;

/** The brand's labels hold web addresses with the code of the goods among their parameters. */
export function codeIn(text: string): string {
  const query = VekApi.getQueryString(undefined, text);
  const found = ['sku', 'clothind_id', 'id'].map((name) => VekApi.getVal(query, name, '1'));
  return found.find(Boolean) ?? text;
}

/**
 * Scans a code and finds the goods that it belongs to. The answer goes to `call`, or else to the page's `doSearch`,
 * with `el` as `this`. `type` is the type for an unknown code.
 */
export async function openScanner(type?: string, call?: OnScanned | null, el?: unknown): Scanned;
export async function openScanner(call: OnScanned, el?: unknown): Scanned;
export async function openScanner(type?: string | OnScanned, call?: unknown, el?: unknown): Scanned {
  if (typeof type === 'function') return openScanner('0', type, call);
  const scan = await device.scanner.scan();
  if (!scan.ok) {
    if (!scan.cancelled) void device.dialogs.alert({ text: scan.error });
    return undefined;
  }
  const text = codeIn(scan.code);
  if (/^https?:\/\//i.test(text)) VekApiUI.openWindow('base', text, { content: text, keyBackCall: false });
  // Without the overlay the clerk would think that nothing has happened, and scan again.
  VekApiUI.loader.show();
  const meaning = await getStyleOrClothingByCode(text, null, false, () => {});
  VekApiUI.loader.hide(0);
  const key = meaning?.id || text;
  const answer = typeof call === 'function' ? call : registry.doSearch;
  if (answer) answer.call(el ?? registry, key, meaning?.type ?? type ?? '0', scan.code);
  else void device.dialogs.alert({ text: key });
  return key;
}

interface QrPicture {
  /** The path of the local file. `device.files.address` turns it into an address that can be shown. */
  imgPath: string;
  savePath: string;
}

type OnDrawn = (path: string, picture: QrPicture) => unknown;

/** Draws a QR code into the file `name` in the app's folder for pictures. The name may be left out. */
export async function getQrcodeImg(name: string, content: string | OnDrawn, call?: OnDrawn): Promise<QrPicture | undefined> {
  if (typeof content === 'function') return getQrcodeImg('qrcode', name, content);
  if (!content) return undefined;
  const drawn = await device.scanner.encode({ text: content, size: 300 });
  const savePath = drawn.ok ? `fs://picture/${name || 'qrcode'}${/\.\w+$/.exec(drawn.path)?.[0] ?? ''}` : '';
  const kept = drawn.ok ? await device.files.copy(drawn.path, savePath) : drawn;
  if (!kept.ok) {
    void device.dialogs.alert({ text: kept.error });
    return undefined;
  }
  const picture = { imgPath: savePath, savePath };
  VekApi.callFunction(call, savePath, picture);
  return picture;
}

/** Address of a QR code that the server draws. */
export function getServerQrImg(codeVal: string, call?: ((address: string) => unknown) | null): string {
  const address = `${(VekApi.appConfig().api_url ?? '').replace(/\/$/, '')}/BarCodes/Qrcode?code=${encodeURIComponent(codeVal)}`;
  VekApi.callFunction(call, address);
  return address;
}
