import { type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';

const hostName = /^[a-z\d]+(\.[a-z\d]+)+$/i;

interface Options {
  /** The page that shows the article. */
  content?: string;
  params?: ServerRecord;
  /** Runs before a web page opens. The app's own page notes the reader, but a web page can't. */
  beforeLink?: () => Promise<unknown>;
}

/** Opens an article. Some articles are only a link to a web page, which is opened then. */
export async function openArticle(article: ServerRecord, options: Options = {}): Promise<void> {
  const { content = 'html/article/index', params, beforeLink } = options;
  const [new_id, title, url] = [text(article, 'newId', 'NEW_ID'), text(article, 'newTitle', 'NEW_TITLE'), text(article, 'url')];
  if (!url) return VekApiUI.openWindow('base', 'new_detail', { title, content, new_id, new_info: article, ...params });
  const link = url.replace(hostName, 'http://$&');
  if (!/^https?:\/\//.test(link)) return void VekApiUI.showToast(`无法打开链接：${url}`);
  await beforeLink?.();
  VekApiUI.openWindow('base', 'new_detail', { title, content: link, keyBackCall: false });
}
