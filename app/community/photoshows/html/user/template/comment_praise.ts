import { $, rowsOf, Vek, VekApiUI } from 'core';
import { text } from 'kit';
import subject from '../../../_subject.html';
import { showWithTalk } from '../../../_talkPanel';

// What people say about one photo show, in a window of its own. The post itself is only called to mind.
VekApiUI.defineTemplate('comment_praise', {
  ready() {
    $(document.body).append(subject);
    showWithTalk(text(device.page.params, 'photoshow_id'), {
      fields: (show) => ({ picture: text(rowsOf(Vek.getVal(show, 'photoes', '1'))[0], 'imgUrl', 'IMG_URL') }),
    });
  },
});
