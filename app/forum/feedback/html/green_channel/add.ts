/*
 * Edits and sends either a new feedback or a reply, depending on the `eventName` it was opened
 * with. A new feedback loads the categories and needs one chosen; a reply gets a placeholder that
 * names the addressee. Both leave through the header button, which reads the text and media,
 * encodes the words and hands them to the matching save method.
 */
import { $, definePage, recordOf, type ServerRecord, userInfo, VekApiUI } from 'core';
import { because, draw, type Media, oneAtATime, request, rowsOf, save, startWriting, text } from 'kit';
import { commenting } from '../../../../engagement/shared/talk';
import { encode } from '../../_feedback';

const { eventName, common_ops, admin, feedback_username = '', preWin } = device.page.params;
const services = 'mira-service-mobile/api/mobile/feedback/app';
const isReply = eventName !== 'onAddFeedback';
const writing = startWriting();

let labelId = '';

const kindOf = ({ isVideo }: Media) => (isVideo ? 1 : 0);

/** The editor for a new feedback, or for a reply to one. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (!isReply) return page.loadLabels();
    // A missing `admin` counts as an administrator, who answers the author by name. Only an
    // explicit `false` switches to the general word for administrators, and not when the pending
    // list opened the editor.
    const isToAuthor = admin !== false || preWin === 'wait_answer_list';
    $('#content').attr('placeholder', `回复@${isToAuthor ? feedback_username : '管理员'}`);
  },

  async loadLabels() {
    VekApiUI.loader.show();
    const { data } = await request(`${services}/query/label`);
    // Labels without an id or a name are dropped, as they couldn't be submitted or shown. If none
    // is left, a button offers to load them again.
    const labels = rowsOf(data).filter((label) => text(label, 'LABEL_ID') && text(label, 'LABEL_NAME'));
    $('.labels').removeClass('dn');
    const place = draw('.labels .vek-ops', 'label', labels);
    if (!labels.length) {
      $('<button type="button" class="btn plain" tap="loadLabels">').text('暂无分类标签，点击重新获取').appendTo(place);
    }
  },

  chooseLabel(label: ServerRecord, chip: HTMLElement) {
    $(chip).addClass('checked').siblings().removeClass('checked');
    labelId = text(label, 'LABEL_ID');
  },

  onKeyBackCall: writing.mayLeave,

  onRightBtnClick: oneAtATime(async () => {
    const written = await writing.read({ missing: isReply ? '请输入回答内容' : '请输入反馈内容', focuses: isReply });
    if (written) await (isReply ? page.saveReply : page.saveFeedback)(encode(written.words), written.files);
  }),

  async saveReply(words: string, files: Media[]) {
    // `order_index` records the order of the files: a picture followed by a video gives indexes 0
    // and 1, and kinds 0 and 1.
    const attach = files.map((file, order_index) => {
      const kind = kindOf(file);
      return { url: file.path, attach_type: kind, order_index, media_type: kind };
    });
    await save({
      ...commenting({ ...recordOf(common_ops), content: words, attach: JSON.stringify(attach) }),
      done: '回复成功',
      failed: because('回复失败'),
      close: true,
    });
  },

  async saveFeedback(feedbackContent: string, files: Media[]) {
    // Runs after the text was read, so an empty form is asked for its words first. Returning here
    // sends nothing and leaves the editor open.
    if (!labelId) return void VekApiUI.showToast('请选择反馈分类');
    const imgs = files.map((file) => ({ attachUrl: file.path, attachType: kindOf(file) }));
    await save({
      service: `${services}/insert`,
      params: {
        ...recordOf(common_ops),
        feedbackContent,
        labelId,
        feedbackUserId: userInfo!.USERID,
        imgs: JSON.stringify(imgs),
      },
      done: '提交成功',
      failed: because('提交失败'),
      close: true,
    });
  },
});
