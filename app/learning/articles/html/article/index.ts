/*
 * Shows an article and lets the user share it. showArticle does the loading and hands the record
 * to loaded, which keeps it in article; the share button and the public address depend on that
 * record. On leaving, events tell the lists behind this page to load again.
 */
import { Brel, definePage, getFileServerURL, type ServerRecord, VekApi, VekApiUI } from 'core';
import { flag, oneAtATime, text } from 'kit';
import { showArticle } from '../../_article';

const { new_id = '', new_info } = device.page.params;
let article: ServerRecord | undefined;

export const page = definePage({
  readers: '阅读人数',
  hasReward: true,

  ready() {
    VekApiUI.initLayout();
    showArticle({
      readers: page.readers,
      hasReward: page.hasReward,
      loaded(found) {
        article = found;
        if (flag(found, 'shareable') && new_info) VekApi.fire('ArticleCanShare');
      },
    });
  },

  /** The address of the article's public page, which notes the clerk who has shared it. */
  publicAddress(): string {
    const { USERID: clerk_id, USERCODE: user_code, USERNAME: user_name } = VekApi.getLoginUser();
    const title = text(article, 'newTitle');
    // An empty title is left out altogether, while the other names stay in the address even
    // without a value.
    const fields = { new_id: text(article, 'newId'), clerk_id, user_code, user_name, ...(title && { title }) };
    const query = Object.entries(fields).map(([name, value]) => `${name}=${encodeURIComponent(value ?? '')}`);
    const address = `${(VekApi.appConfig().api_url ?? '').replace(/\/$/, '')}/public/Article.html`;
    return `${address}${address.indexOf('?') > 0 ? '&' : '?'}${query.join('&')}`;
  },

  /** Articles can be shared only if they were opened from a list. */
  onRightBtnClick: oneAtATime(async () => {
    // Does nothing until the article has loaded, or when no file server address can be had.
    if (!new_info || !article || !(await getFileServerURL())) return;
    const cover = text(article, 'coverImg');
    const shared = await VekApiUI.doWxShare({
      title: text(article, 'newTitle'),
      description: text(article, 'newAbstract'),
      contentUrl: page.publicAddress(),
      thumb: cover && VekApi.getSmallImageUrl(cover, 'style'),
      shareType: 'webpage',
    });
    // A share that did not go through gets neither the toast nor the log of type 2.
    if (!shared) return;
    void VekApiUI.showToast('分享成功');
    await Brel.common.addLog({ ref_id: new_id, log_type: '2', type: '2' });
  }),

  onKeyBackCall() {
    // The article lists listen for this event and refresh, which renews their read marks.
    VekApiUI.sendEvent('onRefreshMainArticlesList');
    VekApiUI.sendEvent('read');
  },
});
