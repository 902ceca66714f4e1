import { $, rowsOf, Vek, VekApiUI } from 'core';
import { text } from 'kit';
import subject from '../../../_subject.html';
import { showWithTalk } from '../../../_talkPanel';

// The comments and praises of one photo show in a window of their own, with a short reminder of the post.
VekApiUI.defineTemplate('comment_praise', {
  ready() {
    $(document.body).append(subject);
    showWithTalk(text(device.page.params, 'photoshow_id'), {
      fields: (show) => ({ picture: text(rowsOf(Vek.getVal(show, 'photoes', '1'))[0], 'imgUrl', 'IMG_URL') }),
    });
  },
});
