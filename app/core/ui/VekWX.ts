import { Vek } from '../runtime/Vek';

const kinds = {
  text: 'text',
  image: 'picture',
  music: 'music',
  video: 'video',
  webpage: 'link',
  program: 'miniProgram',
} as const;
const scenes = ['session', 'timeline', 'favorite'] as const;

export interface ShareRecord {
  shareType: keyof typeof kinds;
  /** Where to share: with a friend, in Moments, or to the user's own favourites. */
  scene?: (typeof scenes)[number];
  title?: string;
  description?: string;
  text?: string;
  /** The address of the web page, picture or media. */
  contentUrl?: string;
  thumb?: string;
  musicDataUrl?: string;
  miniProgram?: { id: string; path: string; type?: number };
  apiKey?: unknown;
  /** A function that is called just before WeChat opens. */
  beginShareEventName?: unknown;
}

export interface ShareResult {
  success: boolean;
  msg: string;
  /** WeChat's error code. */
  code?: number;
}

type ShareCallback = (isShared: boolean, result: ShareResult) => void;

type ShareType = ShareRecord['shareType'];

const cancelled = 2;
const failures: Record<number, string> = {
  1: 'apiKey非法',
  3: '发送失败',
  4: '授权拒绝',
  5: '微信服务器返回的不支持错误',
  7: '注册SDK失败',
};

const running = new Set<ShareType>();

function send(shareType: ShareType, record: ShareRecord) {
  const { scene, title, description, thumb, text, contentUrl, musicDataUrl, miniProgram } = record;
  const apiKey = typeof record.apiKey === 'string' ? record.apiKey : undefined;
  const to = scenes.find((known) => known === scene) ?? 'timeline';
  const content = shareType === 'image' ? { picture: contentUrl } : { url: contentUrl };
  return device.share.send({
    kind: kinds[shareType],
    to,
    title,
    description,
    thumb,
    text,
    musicDataUrl,
    miniProgram,
    apiKey,
    ...content,
  });
}

/**
 * Shares one record. The promise gives undefined, and the callback isn't called, if the record has no type, if the user
 * cancels in WeChat, or while another share of the same type is under way.
 */
async function doShare(record: ShareRecord, callback?: ShareCallback): Promise<ShareResult | undefined> {
  const tell = (result: ShareResult) => {
    Vek.callFunction(Vek.isFunction(record.apiKey) ? record.apiKey : callback, result.success, result);
    return result;
  };
  const shareType: ShareType = Vek.getVal(record, 'shareType', '1');
  if (!globalThis.device?.share.installed()) return tell({ success: false, msg: '请先安装微信客户端' });
  if (!shareType || typeof shareType !== 'string') return undefined;
  if (!Object.hasOwn(kinds, shareType)) return tell({ success: false, msg: '不支持的分享类型' });
  if (running.has(shareType)) return undefined;
  Vek.callFunction(record.beginShareEventName);
  running.add(shareType);
  const outcome = await send(shareType, record);
  running.delete(shareType);
  if (outcome.ok) return tell({ success: true, msg: '分享成功' });
  const { code } = outcome;
  if (outcome.cancelled || code === cancelled) return undefined;
  return tell({ success: false, msg: failures[code ?? 0] ?? (outcome.error || '发送失败'), code });
}

type Scene = ShareRecord['scene'];

const shareLink =
  (shareType: 'webpage' | 'video') =>
  (
    title: string,
    description: string,
    contentUrl: string,
    thumb?: string,
    scene?: Scene,
    apiKey?: unknown,
    callback?: ShareCallback,
  ) =>
    doShare({ shareType, title, description, contentUrl, thumb, scene, apiKey }, callback);

/** Shares through WeChat. Pages should use `doWxShare` of `VekApiUI`, which lets the user choose where to share. */
export const VekWX = {
  ...Vek,

  isInstalled(call?: (isInstalled: boolean) => void): boolean {
    const isInstalled = globalThis.device?.share.installed() ?? false;
    call?.(isInstalled);
    return isInstalled;
  },

  doShare,
  shareWebpage: shareLink('webpage'),
  shareVideo: shareLink('video'),

  shareText: (text: string, scene?: Scene, apiKey?: unknown, callback?: ShareCallback) =>
    doShare({ shareType: 'text', text, scene, apiKey }, callback),

  shareImage: (contentUrl: string, thumb?: string, scene?: Scene, apiKey?: unknown, callback?: ShareCallback) =>
    doShare({ shareType: 'image', contentUrl, thumb, scene, apiKey }, callback),

  shareMusic: (
    title: string,
    description: string,
    contentUrl: string,
    thumb?: string,
    scene?: Scene,
    musicDataUrl?: string,
    apiKey?: unknown,
    callback?: ShareCallback,
  ) => doShare({ shareType: 'music', title, description, contentUrl, thumb, scene, musicDataUrl, apiKey }, callback),
};
