/*
 * Lets the user pick one board in a pop-up and hands its id to the opener, while confirming
 * without a choice only shows a toast and leaves the pop-up open.
 */
import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { list, PopUp, text, worded } from 'kit';

/**
 * Stays empty until a row is tapped, which `confirm` takes as no choice.
 */
let question_type_id = '';

/** Asks for the board to which a question is moved. */
export const page = definePage({
  ready() {
    PopUp.open();
    list({ service: worded('MiraBrelService.question.QueryQuestionTypeService', '加载板块类型列表失败') });
  },

  choose(board: ServerRecord, row: HTMLElement) {
    question_type_id = text(board, 'question_type_id');
    $('.choice').removeClass('checked');
    $(row).addClass('checked');
  },

  confirm() {
    if (!question_type_id) return void VekApiUI.showToast('请选择板块');
    PopUp.answer({ question_type_id });
  },

  close: PopUp.close,
  leave: PopUp.leave,
});
