/*
 * Publishes a comment from the right title button: the text and files are read, the files become
 * an attachment list, and a successful save closes the page.
 */
import { definePage, VekApiUI } from 'core';
import { because, oneAtATime, save, startWriting, text } from 'kit';
import { commenting } from '../../../shared/talk';

const { common_ops } = device.page.params;
const writing = startWriting();

/** A comment with text, photos and videos. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
  },

  onRightBtnClick: oneAtATime(async () => {
    const written = await writing.read();
    if (!written) return;
    // The position in the list becomes `order_index`: of two photos the first gets 0, the second
    // 1.
    const attach = written.files.map(({ path, isVideo }, order_index) => ({
      url: path,
      media_type: isVideo ? '1' : '0',
      order_index,
    }));
    const saved = await save({
      ...commenting({ ...common_ops, content: written.words, attach: JSON.stringify(attach) }),
      failed: because('发表评论失败'),
      close: true,
    });
    const remind = text(saved?.data, 'remind');
    // This page closes on success, so the award is left to the event's listener.
    if (remind) VekApiUI.sendEvent('onCommentGoldAwardPop', remind);
  }),
});
