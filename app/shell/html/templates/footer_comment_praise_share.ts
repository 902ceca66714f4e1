/*
 * Runs the footer of an article or post, which switches between a bar of buttons and a field for a
 * comment. Taps are passed to the content page, which does the actual work and can open the field
 * itself to reply to somebody. The comment being answered is kept in "answered" from opening the
 * field until it is sent or dismissed.
 */
import { $, Brel, definePage, type ServerRecord, Vek, VekApiUI } from 'core';
import { callContent } from './_content';

/** The comment that the user replies to, as the content page described it. */
let answered: ServerRecord = {};

const input = () => $('.comment-text');
const textOf = () => String(input().val() ?? '').trim();
/**
 * Padding below the content keeps its end from being hidden behind the footer.
 */
const makeRoom = (height: number) => void $('.content').css('paddingBottom', height);
const barHeight = () => $('.comment-foot').outerHeight() ?? 0;

function setTyping(isTyping: boolean): void {
  $('.comment-hint, .comment-foot .acts').toggleClass('dn', isTyping);
  $('.comment-text, .comment-send, .comment-mask').toggleClass('dn', !isTyping);
  // Setting a value by code fires no event, so "input" is triggered to disable the send button
  // again.
  input().val('').trigger('input');
  makeRoom(isTyping ? 0 : barHeight());
  void callContent(isTyping ? 'showContentInputRemark' : 'hideContentInputRemark');
}

/** The footer of an article or post. It also works inside a content page. */
export const footer = definePage({
  onPraiseTap: () => callContent('onFooterPaiseClick'),
  onShareTap: () => callContent('onFooterShareClick'),
  onCommentTap: () => footer.onFooterInputShow(),

  onFooterInputShow(op: ServerRecord = {}) {
    answered = op;
    const name = Vek.getVal(op, 'reply_user_name', '1');
    input().attr('placeholder', name ? `回复${name}` : '写评论');
    // The field must be visible before it gets the focus, as a hidden one can't take it.
    setTyping(true);
    VekApiUI.focusInput(input());
    // Waits half a second before scrolling, to give the keyboard time to appear.
    setTimeout(() => input()[0].scrollIntoView({ block: 'nearest' }), 500);
  },

  onFooterInputRemarkClick() {
    answered = {};
    setTyping(false);
    document.querySelector('.comment-con')?.scrollIntoView();
  },

  onSendTap() {
    // Copied before the field closes, since closing empties both the text and "answered". A blank
    // comment just closes the field.
    const comment = { ...answered, content: textOf() };
    footer.onFooterInputRemarkClick();
    if (comment.content) void callContent('onFooterCommitClick', comment);
  },

  setFooterNums(nums: ServerRecord) {
    for (const element of $('.comment-foot [name]')) {
      const num = Vek.getVal(nums, element.getAttribute('name')!, '1');
      if (Vek.isNumber(num)) $(element).text(Vek.getFloatValue(num));
    }
  },

  /** Shows ("1") or hides ("0") the buttons for praise, comment and share. */
  showFooterBtn(op: ServerRecord) {
    for (const button of $('[data-act]')) {
      // A button that op doesn't mention gives "undefined" and stays as it is.
      const state = String(op[button.dataset.act!]);
      if (state === '0' || state === '1') button.classList.toggle('dn', state === '0');
    }
  },
});

Brel.on('FooterInit', () => {
  input().on('input', () => void $('.comment-send').prop('disabled', !textOf()));
  input().on('keydown', ({ key }) => key === 'Enter' && footer.onSendTap());
  makeRoom(barHeight());
});
