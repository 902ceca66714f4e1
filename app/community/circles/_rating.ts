import { $, definePage, html, type ServerRecord, VekApi } from 'core';
import { because, PopUp, save, text } from 'kit';
import markup from './_rating.html';
import { typedText } from './_writing';

interface RatingOptions {
  service: string;
  /** The name of the parameter that holds the post's id. */
  key: string;
  post: ServerRecord;
  /** Whether the dialog also asks if the user praises the post. */
  asksPraise?: boolean;
}

/** Makes the page a dialog with stars and a text for a post. It answers true once they are saved. Pages import `_rating.css`. */
export function ratingDialog({ service, key, post, asksPraise }: RatingOptions): void {
  const { USERID: user_id } = VekApi.getLoginUser();
  let score = '';
  $(document.body).append(markup);
  if (!asksPraise) $('.praise').remove();
  $('.stars').append(
    [1, 2, 3, 4, 5].map((nth) => html`<i class="icon-star" tap="onStartClick" role="button" aria-label="${nth}星"></i>`),
  );
  definePage({
    onStartClick(_: unknown, star: HTMLElement) {
      score = String($(star).index() + 1);
      for (const [at, one] of $('.stars > i').toArray().entries())
        one.className = at < Number(score) ? 'icon-star-on' : 'icon-star';
    },

    async doComment() {
      const content = typedText('请输入内容');
      if (!content) return;
      const praise = asksPraise && { praise: $('.praise > .checked').attr('val') };
      await save({
        service,
        params: { user_id, [key]: text(post, 'id'), content, score, ...praise },
        done: '评论成功',
        failed: because('评论失败'),
        close: true,
      });
    },

    close: PopUp.close,
  });
  PopUp.open();
}
