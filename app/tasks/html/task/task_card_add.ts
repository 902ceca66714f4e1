import { definePage, VekApi, VekApiUI } from 'core';
import { oneAtATime, save, startWriting, text, today } from 'kit';
import { cardService } from '../../_cards';

const listWindow = 'msg_task_card';
const writing = startWriting();

/** Closes the windows that aren't needed after a report: the editor, and the card below it. */
function leave(): void {
  const open = device.windows.names();
  const above = open.includes(listWindow) ? open.slice(open.indexOf(listWindow) + 1) : ['task_card_detail', 'card_add'];
  for (const name of above) device.windows.close(name);
}

/** The answer to a small task: a text with photos and videos. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
  },

  onKeyBackCall: writing.mayLeave,

  onRightBtnClick: oneAtATime(async () => {
    const written = await writing.read({ missing: '分享你的真实观点或经验' });
    if (!written) return;
    const { words: content, files } = written;
    const saved = await save({
      service: cardService('report/save'),
      params: {
        content_type: 'application/json',
        content,
        usertaskReportAttchList: files.map(({ path: url, isVideo }, order_index) => ({
          url,
          type: isVideo ? '1' : '0',
          order_index,
        })),
        result_date: today(),
        task_id: text(device.page.params, 'task_id'),
        user_id: VekApi.getLoginUser().USERID,
      },
      failed: '提交失败',
      close: true,
    });
    if (!saved) return;
    VekApiUI.sendEvent('onRefresh');
    leave();
  }),
});
