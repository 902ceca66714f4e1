/*
 * Draws all sample questions at once and hides all but one. `show` alone moves `shown`, and both
 * buttons go through it, while the progress is kept in the `state` attributes of the questions.
 */
import { $, definePage, onVekOpClick, VekApiUI } from 'core';
import { draw } from 'kit';
import { checkedIn, questionFields, type QuizQuestion } from './_quiz';

/**
 * Each row holds the question, its kind and then the options. An option's id is its position, here
 * 0 to 3.
 */
const samples = [
  ['顾客说“我随便看看”时，怎样做最合适？', '单选', '紧跟着介绍新品', '微笑回应，留意她的需要', '走开去整理货架', '马上告知折扣'],
  ['下面哪种面料吸湿透气，最适合夏装？', '单选', '亚麻', '腈纶', '羊绒', '皮革'],
  ['保养真丝衣物时，哪些做法是对的？', '多选', '冷水轻柔手洗', '在阳光下暴晒', '使用中性洗涤剂', '低温反面熨烫'],
].map(([content, multi, ...options]) => ({ content, multi, optionList: options.map((text, id) => ({ id, content: text })) }));

let shown = 0;

/** Shows what a quiz looks like, with questions of its own and one at a time. It asks no server and makes no clock. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    draw('.questions', 'question', samples, (question, at) => ({ ...questionFields(question), number: at + 1 }));
    $('.total').text(samples.length);
    page.show(0);
  },

  show(at: number): void {
    // Keeps the position within the samples. With three of them, 3 becomes 2, so going on from the
    // last question stays there.
    shown = Math.min(Math.max(at, 0), samples.length - 1);
    $('.question').addClass('dn').eq(shown).removeClass('dn');
    $('.back').prop('disabled', shown === 0);
    $('.next').text(shown === samples.length - 1 ? '完成答题' : '下一题>');
  },

  onOptionClick: (_question: QuizQuestion, option: HTMLElement) => onVekOpClick(option),

  back: (): void => page.show(shown - 1),

  next() {
    const question = $('.question').eq(shown);
    // An unanswered question can be passed over. It is then neither locked nor counted.
    if (checkedIn(question).length) question.attr('state', '1').find('.options').attr('edit_able', '0');
    $('.answered').text($('.question[state="1"]').length);
    page.show(shown + 1);
  },
});
