/*
 * Lists scripts page by page, narrowed by tab, search text and category, and sends the chosen one
 * to the window that asked for it. The chosen category lives in `category`: a tap on a filter chip
 * sets it first and reloads afterwards, because the query reads it at the time of loading. Adding
 * or removing a favourite ends in the same reload, which fetches `IS_KEEP` anew and so brings
 * label and icon up to date.
 */
import { $, definePage, onVekOpClick, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, failureBlock, list, type List, request, rowsOf, save, text } from 'kit';
import { takeSearchText } from '../../../../../goods/shared/searchBox';

const { preWin, preFrame } = device.page.params;
const service = 'com.kelo.app.service.huasu';
const all = { dict_id: '', dict_name: '全部' };
const isKept = (script: ServerRecord) => text(script, 'IS_KEEP') === '已收藏';

let scripts: List<ServerRecord>;
let category = '';

/** Lets the clerk choose what to say to a member: a customer's question with a good answer. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    scripts = list({
      service: `${service}.QueryAppHuasuInfoService`,
      tabs: { 全部: '0', 我的收藏: '1' },
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize, tab: type, search }) => ({
        pageindex,
        pagesize,
        user_id: VekApi.getLoginUser().USERID,
        type,
        words_typeid: category,
        search,
      }),
      fields: (script) => (isKept(script) ? { action: '取消收藏', icon: 'icon-star-on' } : { action: '收藏', icon: 'icon-star' }),
    });
  },

  doSearch(key?: string) {
    takeSearchText(key, { inCapitals: true });
    scripts.reload();
  },

  async onLoadQueryFilterList(isOpen: string): Promise<void> {
    const place = $('.filter .vek-ops');
    // Chips that are already drawn, or a request still under way, stop a second load when the
    // panel is opened again. `empty()` clears what an earlier failed attempt has left.
    if (isOpen !== '1' || place.is(':has(.vek-op), .loading')) return;
    place.addClass('loading').empty();
    const result = await request(`${service}.GetAppHuasuShaiService`);
    place.removeClass('loading');
    if (result.success) {
      // `all` is compared by identity, so no category from the server can start out checked in its
      // place.
      draw('.filter .vek-ops', 'filter', [all, ...rowsOf(result)], (one) => ({ state: one === all ? 'checked' : '' }));
    } else {
      const failure = { msg: result.msg || '加载筛选列表失败' };
      // The retry passes '1' itself, since any other value would end at the check above.
      place.append(failureBlock('load-more', failure, () => page.onLoadQueryFilterList('1')));
    }
  },

  onTypeOpClick(option: ServerRecord, chip: HTMLElement) {
    $('.slide-ico.dw').trigger('click');
    onVekOpClick(chip);
    category = text(option, 'dict_id');
    page.doSearch();
  },

  /** Adds a script to the user's favourites, or takes it out. */
  async get(script: ServerRecord) {
    const { USERID: user_id, USERNAME: create_name } = VekApi.getLoginUser();
    const words_id = text(script, 'words_id');
    const rest = Object.fromEntries(['words_typeid', 'words_question', 'words_answer'].map((name) => [name, text(script, name)]));
    const isDone = isKept(script)
      ? await save({
          service: `${service}.DeleteAppHuasuService`,
          params: { user_id, words_id },
          done: '取消收藏成功',
          failed: '取消收藏失败',
          repeatable: true,
        })
      : await save({
          service: `${service}.InsetAppHuasuService`,
          params: { user_id, words_id, ...rest, create_name },
          done: '收藏成功',
          failed: '收藏失败',
          repeatable: true,
        });
    // After a failed save the list isn't reloaded, so the clerk keeps her place in it.
    if (isDone) page.doSearch();
  },

  go(script: ServerRecord) {
    const answer = { words_question: text(script, 'words_question'), words_answer: text(script, 'words_answer') };
    // The answer goes out before the window closes, addressed by the window and frame from the
    // page's parameters.
    VekApiUI.sendEvent('goLis', answer, preWin, preFrame);
    device.windows.close();
  },
});
