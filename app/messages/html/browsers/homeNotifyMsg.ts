/*
 * Shows notices one at a time through pager, which holds the list and the position, while this
 * page remembers which of them were read. Ticking and viewing both go through readMsg, which saves
 * on the server first and only then updates the set and sends the event. pager.start has to come
 * first, as it takes the drawing function.
 */
import { $, definePage, html, VekApi, VekApiUI } from 'core';
import { save, text } from 'kit';
import { router } from '../user/medal/_routes';
import { pager } from './_pager';

const read = new Set<string>();
const currentId = () => text(pager.current(), 'msg_id');

/** Shows important notices over the main window. */
export const page = definePage({
  ready() {
    pager.start((notice, at, count) => {
      $('.vek-comfirm-title').text(text(notice, 'msg_title', 'type_name'));
      $('.words').text(text(notice, 'msg_remark') || `新发布了${text(notice, 'type_name')}，快来看看吧`);
      $('.tick').toggleClass('checked', read.has(currentId()));
      $('.place').html(html`<b>${at + 1}</b>/${count}`);
    });
  },

  /** Marks a notice as read, so that the main window doesn't show it again. Answers whether the server has saved that. */
  async readMsg(msg_id: string): Promise<boolean> {
    const saved = await save({
      service: 'mira-service-mobile/api/mobile/msgnotify/read',
      params: { msg_ids: msg_id, user_id: VekApi.getLoginUser().USERID },
      failed: () => '操作失败，请重试',
      repeatable: true,
    });
    if (!saved) return false;
    read.add(msg_id);
    VekApiUI.sendEvent('onHomeNoticeRead', { msg_id });
    return true;
  },

  async setMsgReaded() {
    const id = currentId();
    // The user may have moved on to another notice while the server was saving, so the tick is set
    // only if the same one is still shown.
    if (!read.has(id) && (await page.readMsg(id)) && id === currentId()) $('.tick').addClass('checked');
  },

  async toView() {
    const notice = pager.current();
    if (!notice || !(await page.readMsg(currentId()))) return;
    void router.prcNotifyClick(notice);
    pager.nextMsg();
    // On the last notice nextMsg draws nothing, so the tick has to be updated here.
    $('.tick').toggleClass('checked', read.has(currentId()));
  },
});
