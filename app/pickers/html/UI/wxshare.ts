/*
 * Prefills a form from the opener's parameters and answers with the edited words once `confirm`
 * accepts them.
 */
import { $, definePage, VekApiUI } from 'core';
import { onSubmit } from '../../_fields';
import { answer, answersAs, close, openPopUp } from '../../_opener';

const { title, description, thumb } = device.page.params;
answersAs('onShareLink');

/** Lets the user word the title and description under which a link is shared. */
export const page = definePage({
  ready() {
    openPopUp();
    $('#title').val(title ?? '');
    $('#description').val(description ?? '');
    // The row appears only after the picture has loaded, so a broken one leaves no gap.
    if (thumb)
      $('img')
        .on('load', () => $('.row-pic').removeClass('dn'))
        .attr('src', device.files.address(thumb));
    onSubmit(page.confirm);
  },

  close,

  // A title of blanks counts as empty; an empty description is accepted.
  confirm() {
    const shared = { title: String($('#title').val()).trim(), description: String($('#description').val()) };
    if (shared.title) return answer(shared);
    void VekApiUI.showToast('分享标题内容不能为空');
    $('#title').val('').trigger('focus');
  },
});
