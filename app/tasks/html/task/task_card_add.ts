import { $, definePage, Vek, VekApi, VekApiUI } from 'core';
import { mediaField, oneAtATime, oneOrMany, recordOf, save, text, today } from 'kit';
import { cardService } from '../../_cards';

const listWindow = 'msg_task_card';

/** The windows that a report has done with: the editor, and the card below it. */
function leave(): void {
  const open = device.windows.names();
  const above = open.includes(listWindow) ? open.slice(open.indexOf(listWindow) + 1) : ['task_card_detail', 'card_add'];
  for (const name of above) device.windows.close(name);
}

/** The answer to a small task: a text with photos and videos. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const files = mediaField('#media', { takes: 'all', capture: { quality: 100 } });
    const box = $<HTMLTextAreaElement>('[name="content"]');

    definePage({
      onRightBtnClick: oneAtATime(async () => {
        box.trigger('blur');
        const media = await files.upload('有图片/视频上传失败，是否继续提交？');
        if (!media) return;
        const content = String(box.val());
        if (!content.trim()) {
          box.val('');
          return void VekApiUI.showToast('分享你的真实观点或经验', 1000);
        }
        const task_id = text(device.page.params, 'task_id');
        const saved = await save({
          service: cardService('report/save'),
          params: {
            content_type: 'application/json',
            content,
            usertaskReportAttchList: media.map(({ path: url, isVideo }, order_index) => ({
              url,
              type: isVideo ? '1' : '0',
              order_index,
            })),
            result_date: today(),
            task_id,
            user_id: VekApi.getLoginUser().USERID,
          },
          failed: '提交失败',
          close: true,
          lookUp: {
            service: cardService('task/detail'),
            params: { finishState: 2, taskId: task_id },
            found: ({ data }) =>
              oneOrMany(Vek.getVal(recordOf(data), 'report', '1')).some((report) => text(report, 'content') === content),
          },
        });
        if (!saved) return;
        VekApiUI.sendEvent('onRefresh');
        leave();
      }),
    });
  },
});
