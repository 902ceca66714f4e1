// Feedback on a notice or a learning material: an input for text, photos and videos, and the earlier feedback below it. The
// page needs a `<div class="feedback"></div>`, and its style sheet imports `_feedback.css`.
import { $, definePage, type Markup, rowsOf, type ServerRecord, Vek, VekApi } from 'core';
import { because, list, mediaGrid, mediaOf, oneAtATime, save, startWriting, text } from 'kit';
import markup from './_feedback.html';

$('.feedback').replaceWith(markup);

interface FeedbackOptions {
  services: { post: string; list: string; remove: string };
  /** The parameter that names the notice or material. */
  subject: Record<string, string>;
  /** The service's name for the id of the feedback to delete. */
  idName: string;
  /** The server's field with the photos and videos. */
  filesName: string;
}

const goOn = () => ({ msg: '有图片上传失败，是否继续提交？', showHead: false, sureText: '继续提交', cancelText: '取消' });

function gridOf(feedback: ServerRecord, name: string): Markup {
  const files = rowsOf(Vek.getVal(feedback, name, '1'));
  const media = files.map((file) => ({ path: text(file, 'URL'), isVideo: text(file, 'ATTACH_TYPE') === '1' }));
  return mediaGrid(media.length ? media : mediaOf(text(feedback, 'IMGS')), { kind: text(files[0], 'img_type') || 'style' });
}

export function startFeedback({ services, subject, idName, filesName }: FeedbackOptions): void {
  const { USERID: user_id } = VekApi.getLoginUser();
  const [info_id] = Object.values(subject);
  const begin = () => startWriting({ goOn });
  let writing = begin();

  const entries = list({
    service: services.list,
    pageSize: 10,
    query: ({ page: pageIndex, size: pageSize }) => ({ pageIndex, pageSize, ...subject, user_id }),
    fields: (feedback) => ({
      photo: text(feedback, 'USER_IMG'),
      sex: text(feedback, 'USER_SEX'),
      time: Vek.getFormatDateString(text(feedback, 'FEEDBACK_DATE'), '0'),
      media: gridOf(feedback, filesName),
      isOwn: text(feedback, 'USER_ID') === String(user_id),
    }),
  });

  definePage({
    onRightBtnClick: oneAtATime(async () => {
      const written = await writing.read();
      if (!written) return;
      const { words: feedback_content, files } = written;
      const attachList = files.map(({ path: url, isVideo }, order_index) => ({
        url,
        attach_type: isVideo ? '1' : '0',
        order_index,
      }));
      const posted = await save({
        service: services.post,
        params: {
          user_id,
          info_id,
          feedback_content,
          attachList: JSON.stringify(attachList),
          post_type: files.length ? '0' : '2',
        },
        done: '发表成功',
        failed: because('发表失败'),
      });
      if (!posted) return;
      $('#content').val('');
      writing = begin();
      entries.reload();
    }),

    onKeyBackCall: () => writing.mayLeave(),

    async onDeleteFeedback(feedback: ServerRecord) {
      const params = { [idName]: text(feedback, 'FEEDBACK_ID') };
      const confirm = { msg: '确定要删除该反馈？', showHead: false };
      const removed = await save({ service: services.remove, params, confirm, failed: '删除失败' });
      if (removed) entries.reload();
    },
  });
}
