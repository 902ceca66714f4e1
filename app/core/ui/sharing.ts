import type { JsonRecord } from '../../../device/contract';
import { Vek } from '../runtime/Vek';
import { ask, tell } from './ask';
import { addEventCallback, stamp } from './events';
import { showToast } from './toast';
import type { ShareRecord, ShareResult } from './VekWX';

type Share = Partial<ShareRecord> & { url?: string; isWin?: string | number; hideCopy?: boolean };

const recordOf = (share: Share | string | undefined): Share =>
  Vek.isObject(share) ? { ...share } : share ? { url: share as string } : {};

/**
 * Lets the user share a record to WeChat or copy its link. `callback` is called after a successful share; `onBegin`
 * gets the record just before WeChat opens.
 */
export async function doWxShare(
  share: Share | string,
  callback?: (res: true, result: ShareResult) => void,
  onBegin?: (record: ShareRecord) => void,
): Promise<ShareResult | undefined> {
  const shareObj = recordOf(share);
  const time = stamp();
  const beginShareEventName = `onBeginShareEventName_${time}`;
  const stop = addEventCallback(beginShareEventName, (record) => {
    stop();
    onBegin?.(record);
  });
  const { isWin = 1, hideCopy } = shareObj;
  const params = {
    title: '微信分享',
    content: 'html/UI/share_type',
    shareObj,
    isWin,
    hideCopy,
    beginShareEventName,
    eventName: `onDoneWxShare_${time}`,
  };
  const answer = await ask<{ res: true; error: ShareResult }>({ url: 'base', name: 'wxShareType', inWindow: true, params });
  stop();
  if (answer) callback?.(answer.res, answer.error);
  return answer?.error;
}

/** Copies a text to the clipboard, and tells the user so. */
export async function copyText(text: string): Promise<void> {
  const outcome = await device.clipboard.write(text);
  void showToast(outcome.ok ? '已复制到粘贴板' : outcome.error ? `复制失败：${outcome.error}` : '复制失败');
}

type Target = 'timeline' | 'session' | 'copy';

/**
 * Only lets the user choose where to share. If she chooses to copy and there is a `url`, the link is copied and there
 * is no answer.
 */
export function getWxShareType(callback?: (target: Target) => void, data?: JsonRecord | string): Promise<Target | undefined> {
  const params = { ...recordOf(data), eventName: `onWxShareType_${stamp()}` };
  const asked = ask<Target>({ url: 'html/UI/share_type', name: 'wxShareType', params }).then((target) => {
    if (target !== 'copy' || !params.url) return target;
    void copyText(params.url);
    return undefined;
  });
  return tell(asked, callback);
}

interface Link {
  url: string;
  title?: string;
  description?: string;
  thumb?: string;
  scene?: ShareRecord['scene'];
}

/** Lets the user edit the title and description of a link, and shares it. */
export async function openWxShareLinkPop(op: Link, callback?: (isShared: true) => void): Promise<true | undefined> {
  if (!op?.url) {
    void showToast('分享链接不能为空');
    return undefined;
  }
  const link = { shareType: 'webpage', contentUrl: op.url, scene: op.scene || 'session', thumb: op.thumb || '' } as const;
  const editor = { url: 'html/UI/wxshare', name: 'wxshare', eventName: 'onShareLink', params: { ...op } };
  const edited = await ask<{ title: string; description: string }>(editor);
  if (!edited || !(await doWxShare({ ...link, title: edited.title, description: edited.description }))) return undefined;
  await showToast('分享成功');
  callback?.(true);
  return true;
}
