import { $, definePage, VekApiUI } from 'core';
import { mayLeave, mediaField, oneAtATime, save, text } from 'kit';
import { commenting } from '../../../shared/talk';

const { common_ops } = device.page.params;
const media = mediaField('#media', { takes: 'all', capture: { quality: 100 } });
const content = $<HTMLTextAreaElement>('#content');

/** A comment with text, photos and videos. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
  },

  onKeyBackCall: () => mayLeave(Boolean(content.val()) || media.count() > 0),

  onRightBtnClick: oneAtATime(async () => {
    content.trigger('blur');
    const files = await media.upload('有图片/视频上传失败，是否继续提交？');
    if (!files) return;
    const typed = content.val()!;
    if (!files.length && !typed) {
      void VekApiUI.showToast('请输入文本或选择图片、视频上传', 1000);
      return VekApiUI.focusInput(content);
    }
    const attach = files.map(({ path, isVideo }, order_index) => ({ url: path, media_type: isVideo ? '1' : '0', order_index }));
    const saved = await save({
      ...commenting({ ...common_ops, content: typed, attach: JSON.stringify(attach) }),
      failed: () => '发表评论失败',
      close: true,
    });
    const remind = text(saved?.data, 'remind');
    if (remind) VekApiUI.sendEvent('onCommentGoldAwardPop', remind);
  }),
});
