/*
 * Shows the outcome that online_answer hands over in params.data, and answers an empty object when
 * the user closes it. online_answer waits for that answer before it loads the finished test.
 */
import { $, definePage, getFileServerURL, recordOf, VekApi } from 'core';
import { number, PopUp, text } from 'kit';

/** The result of an online test, with its gold. */
export const page = definePage({
  ready() {
    const result = recordOf(device.page.params.data);
    const [score, gold, picture] = [number(result, 'score'), number(result, 'rewardGold'), text(result, 'imgUrl')];
    // A score of 0 leaves the element as the markup has it.
    if (score > 0) $('.score').text(`${score}分`);
    $('.remark').text(text(result, 'content'));
    $('.reward')
      .toggleClass('dn', gold <= 0)
      .find('b')
      .text(gold);
    // Not awaited, so the pop-up opens without waiting for the picture. Until then the icon stands
    // in its place.
    if (picture) void page.showPicture(picture);
    PopUp.open(page.onknowclick);
  },

  async showPicture(path: string) {
    await getFileServerURL();
    $('.medal > i').addClass('dn');
    $('.medal > img').attr('src', VekApi.getImage(path, 'attachment')).removeClass('dn');
  },

  onknowclick: () => PopUp.answer({}),
});
