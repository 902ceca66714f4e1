import type { FrameGroupRequest, JsonRecord, PageLook, Rectangle, Stop } from '../../../device/contract';
import { registry } from '../runtime/page';
import { Vek } from '../runtime/Vek';
import { VekApi } from '../runtime/VekApi';
import { thisPage } from './events';

const packaged = 'widget://';
const writable = 'fs://widget/';

/** How new windows and frames scroll. A page can change these settings before it opens one. */
export const op = { vScrollBarEnabled: false, hScrollBarEnabled: false, scrollToTop: false };

const look = (): PageLook => ({
  background: 'transparent',
  bounces: false,
  zoom: false,
  scrollBars: op.vScrollBarEnabled || op.hScrollBarEnabled,
  scrollToTop: op.scrollToTop,
  keyboard: 'resize',
});

const pageParams = (): JsonRecord => globalThis.device?.page.params ?? {};
const heightOf = (id: string) => document.getElementById(id)?.offsetHeight ?? 0;
/** The height of the window's header, where the page's own content begins. */
export const headerHeight = (): number => Vek.getFloatValue(pageParams().hHeight) || heightOf('header');

/** The full address of a page of the app, from its short one as "html/clerk/list". Full addresses are returned unchanged. */
export function fullAddress(page: string): string {
  if (/^[a-z]+:|^\.\.?\//i.test(page)) return page;
  const [path] = page.split('?');
  return packaged + path.replace(/^\//, '') + (/\.\w+$/.test(path) ? '' : '.html') + page.slice(path.length);
}

/**
 * The address of the file that is really opened: in the copy of the app that is in use, and in the variant for the
 * app's version or the edition, if there is one.
 */
export function getChannelFile(address: string): string {
  if (typeof address !== 'string' || !address || !globalThis.device) return address;
  const [path] = address.split('?');
  const { packageid, version, channel } = VekApi.appConfig();
  const state = Vek.getJson(Vek.storage('patchUpdateSetting'));
  const isPatched = String(Vek.getVal(state, `${packageid}@havePatchUpdate`)) === '1';
  let file = isPatched ? path.replace(packaged, writable) : path.replace(writable, packaged);
  for (const suffix of [version, channel]) {
    if (!suffix) continue;
    const end = file.includes('.') ? file.lastIndexOf('.') : file.length;
    const variant = `${file.slice(0, end)}_${suffix}${file.slice(end)}`;
    if (device.files.kind(variant) === 'file') file = variant;
  }
  return file + address.slice(path.length);
}

export const pageFile = (url: string, chanel?: boolean): string =>
  chanel === false ? fullAddress(url) : getChannelFile(fullAddress(url));

export interface PopUpPage {
  url: string;
  name?: string;
  params?: JsonRecord;
  /** False opens exactly this address, even if there is a variant of the file. */
  chanel?: boolean;
  onClosed?: () => void;
}

export function showWindow({ url, name, params, chanel, onClosed }: PopUpPage): void {
  if (!url) return;
  const { wName, fName } = thisPage();
  globalThis.device?.windows.open({
    ...look(),
    name: name || url,
    url: pageFile(url, chanel),
    params: { ...params, preWin: wName, preFrame: fName, menu_id: params?.menu_id || pageParams().menu_id },
    swipeBack: false,
    delay: Vek.getFloatValue(Vek.getVal(params, 'delay', '1')) || 0,
    onClosed,
  });
  // The new window may be left sooner than that, so it can't see to this itself.
  if (params?.closeWin) setTimeout(() => globalThis.device?.windows.close(params.closeWin), 1000);
}

export function showFrame({ url, name, params, chanel, onClosed, ...rect }: PopUpPage & Rectangle): void {
  if (!url) return;
  // If the frame has to answer, it must be loaded anew: an open frame of this name would still have the parameters of
  // its former opener.
  const reload = !!onClosed;
  globalThis.device?.windows.openFrame({
    ...look(),
    name: name || url,
    url: pageFile(url, chanel),
    params,
    rect,
    reload,
    onClosed,
  });
}

/** Opens a window. If `name` is a record, it holds the parameters, and the window is named after its address. */
export function openWindow(url: string, name?: string | JsonRecord, params?: JsonRecord, chanel?: boolean): void {
  if (typeof name === 'string') showWindow({ url, name, params, chanel });
  else showWindow({ url, params: name ?? params, chanel });
}

/** The usual place of a frame: below the header, and as high as the page's content. */
export const belowHeader = (): Required<Rectangle> => ({
  x: 0,
  y: headerHeight(),
  w: 'auto',
  h: Math.min(heightOf('content'), window.innerHeight) || 'auto',
});

type Edge = number | string | null;

/** Opens a frame over this window. If `name` is a record, it holds the parameters. */
export function openPopover(
  url: string,
  name?: string | JsonRecord,
  params?: JsonRecord,
  x?: Edge,
  y?: Edge,
  w?: Edge,
  h?: Edge,
  chanel?: boolean,
): void {
  const rect: Rectangle = belowHeader();
  for (const [side, edge] of Object.entries({ x, y, w, h })) {
    if (Vek.isNumber(edge)) rect[side as keyof Rectangle] = Number(edge);
  }
  // An element that isn't drawn yet has no height, but the frame must have one.
  rect.w ||= 'auto';
  rect.h ||= belowHeader().h;
  if (h === 'auto') rect.h = h;
  if (typeof name === 'string') showFrame({ url, name, params, chanel, ...rect });
  else showFrame({ url, params: name ?? params, chanel, ...rect });
}

// By this name a page within a window can let the window's own page open a frame.
registry['VekApiUI.openPopover'] = openPopover;

type FrameEntry = string | { url: string; frameName?: string; pageParam?: JsonRecord };

interface GroupOption extends Rectangle {
  url: FrameEntry[];
  name?: string;
  /** Whether the user can change the frame by swiping sideways. */
  scrollEnabled?: boolean;
  /** How many frames to load in advance beside the visible one. */
  preload?: number;
}

/** Opens a window, whose page then opens these frames by calling `pageInit`. */
export function openPage(name: string, page: string, url: FrameEntry[], pageParam?: JsonRecord): FrameEntry[] {
  showWindow({ url: page, name, params: { ...pageParam, _pageOption: { page, name: name || page, url } } });
  return url;
}

type Shown = { index: number; name: string };

export function pageInit(onOpened?: (option: GroupOption) => void, onShown?: (shown: Shown) => void): void {
  if (!thisPage().fName) openPages(pageParams()._pageOption, onOpened, onShown);
}

/** Opens frames side by side. `onShown` gets the visible frame, at first and after each change. */
export function openPages(option: GroupOption, onOpened?: (option: GroupOption) => void, onShown?: (shown: Shown) => void): void {
  if (!option || !Array.isArray(option.url) || !option.url.length) return;
  const frames = option.url.map((entry): FrameGroupRequest['frames'][number] => {
    const { url, frameName, pageParam } = typeof entry === 'string' ? { url: entry, frameName: entry, pageParam: {} } : entry;
    const file = pageFile(url);
    return { name: frameName || file, url: file, params: { ...pageParams(), ...pageParam } };
  });
  option.name ||= frames[0].name;
  const rect: Rectangle = {
    x: option.x ?? 0,
    y: option.y || Vek.getFloatValue(pageParams().hHeight) + heightOf('header'),
    w: option.w || 'auto',
    h: option.h || heightOf('content') || 'auto',
  };
  const { name, scrollEnabled: swipe, preload } = option;
  globalThis.device?.windows.openGroup(
    { ...look(), name, frames, rect, index: 0, swipe, preload, params: pageParams() },
    onShown,
  );
  onOpened?.(option);
}

/** Makes the back key call `call`, or else the page's `onKeyBack`. If there is neither, the key closes the window. */
export function setKeyBack(call?: () => void): void {
  globalThis.device?.events.on('keyback', () => {
    const handler = typeof call === 'function' ? call : registry.onKeyBack;
    if (typeof handler === 'function') handler();
    else device.windows.close();
  });
}

export const slidBackEnabled = (on?: boolean): void => globalThis.device?.windows.setSwipeBack(on !== false);

const never: Stop = () => {};
export const onWindowShow = (call: () => void): Stop => globalThis.device?.events.on('viewappear', call) ?? never;
export const onWindowDisappear = (call: () => void): Stop => globalThis.device?.events.on('viewdisappear', call) ?? never;
