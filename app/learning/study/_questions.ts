// Questions with their options, for quizzes, tests and reviews. The page's style sheet imports `questions.css` of `shared`.
import { $, createRows, html, loadImageUrl, type Markup, rowsOf, type ServerRecord, Vek } from 'core';
import { mediaGrid, mediaOf, text } from 'kit';
import templates from './_questions.html';

$(document.body).append(templates);

/** The codes for the kinds of questions. */
export const Kind = { single: '0', multiple: '1', trueOrFalse: '2' };

export const kindNames: Record<string, string> = {
  [Kind.single]: '单项选择题',
  [Kind.multiple]: '多项选择题',
  [Kind.trueOrFalse]: '判断题',
};

export interface Option {
  id: string;
  text: string;
  /** The path on the file server, or "". */
  picture: string;
  isChosen: boolean;
  /** Undefined until the answers were submitted. */
  isRight?: boolean;
}

export interface Question {
  id: string;
  kind: string;
  text: string;
  pictures: string[];
  options: Option[];
  /** Whether the whole question was answered right. */
  wasRight?: boolean;
}

/** Splits a text with paths that are joined by ",". */
export const pathsIn = (joined: string): string[] => joined.split(',').filter(Boolean);

/** A question of a learning material, with the choices in the answer record. */
export function readQuestion(record: ServerRecord): Question {
  const options = rowsOf(Vek.getVal(record, 'QUESTIONS_LISTS', '1'));
  return {
    id: text(record, 'QUESTIONS_ID'),
    kind: text(record, 'MULTI', 'QUESTIONS_TYPE'),
    // Some services send the question's text only with its options.
    text: text(options[0], 'QUESTIONS_CONTENT') || text(record, 'QUESTIONS_CONTENT'),
    pictures: pathsIn(text(record, 'QUESTIONS_IMG')),
    options: options.map((option) => ({
      id: text(option, 'QUESTION_OPTIONS_ID'),
      text: text(option, 'QUESTION_OPTIONS_CONTENT'),
      picture: pathsIn(text(option, 'OPTIONS_IMG_URL'))[0] ?? '',
      isChosen: text(option, 'RECORD_QUESTIONS_SUB_ID') !== '',
    })),
  };
}

/** The letters A to Z, and after them 10, 11 … */
export const letterOf = (at: number): string => (at + 10).toString(36).toUpperCase();
/** The letters A to N; further options have no letter. */
export const letterToN = (at: number): string => (at < 14 ? letterOf(at) : '');

export const chosenOf = ({ options }: Question): string[] => options.flatMap(({ id, isChosen }) => (isChosen ? id : []));

/** The chosen options after a tap on one. In questions with several answers the tap adds or removes the option. */
export function chosenAfter(question: Question, optionId: string): string[] {
  if (question.kind !== Kind.multiple) return [optionId];
  const chosen = chosenOf(question);
  const others = chosen.filter((id) => id !== optionId);
  return others.length < chosen.length ? others : [...others, optionId];
}

/** Groups questions by their kind, and keeps the server's order. Kinds without questions are left out. */
export const byKind = <T>(questions: T[], kindOf: (question: T) => string) =>
  Object.entries(kindNames).flatMap(([kind, title]) => {
    const found = questions.filter((question) => kindOf(question) === kind);
    return found.length ? { kind, title, questions: found } : [];
  });

interface QuestionLook {
  /** The heading above the options: the question's number and text. */
  title: (question: Question, index: number) => Markup | string;
  letter?: (at: number) => string;
  /** Runs when an option is tapped. Without this function the options can't be tapped. */
  choose?: (question: Question, optionId: string, element: HTMLElement) => unknown;
}

/** The look of an option after the submission: right, wrong or missed. */
function resultOf({ isChosen, isRight }: Option): string {
  if (isRight === undefined) return '';
  if (isChosen) return isRight ? 'right' : 'wrong';
  return isRight ? 'missed' : '';
}

function optionMarkup(option: Option, letter: string, isOpen: boolean): Markup {
  const { id, text: name, picture, isChosen } = option;
  const content = html`<b class="option-letter">${letter}</b>${name && html`<span class="option-text">${name}</span>`}${
    picture && mediaGrid([{ path: picture }], { kind: 'attachment' })
  }`;
  const state = `${isChosen ? 'active' : ''} ${resultOf(option)}`;
  return isOpen
    ? html`<div class="option ${state}" tap="" aria-pressed="${String(isChosen)}" question_options_id="${id}">${content}</div>`
    : html`<div class="option ${state}" question_options_id="${id}">${content}</div>`;
}

function rightAnswer({ options, wasRight }: Question, letter: (at: number) => string): Markup | undefined {
  const letters = options.map(({ isRight }, at) => (isRight ? letter(at) : '')).join('');
  return letters ? html`<div class="right-answer" is_true="${wasRight ? 1 : 0}">正确答案：${letters}</div>` : undefined;
}

/** Draws questions one below the other. */
export function drawQuestions(place: JQuery, questions: Question[], look: QuestionLook): void {
  const { title, letter = letterOf, choose } = look;
  const rows = createRows($('#question').html(), questions, (question, index) => ({
    title: title(question, index),
    hasPhotos: question.pictures.length > 0,
    photos: mediaGrid(mediaOf(question.pictures.join(',')), { kind: 'attachment' }),
    look: question.options.length && question.options.every(({ picture }) => picture) ? 'pictures' : '',
    options: html`${question.options.map((option, at) => optionMarkup(option, letter(at), Boolean(choose)))}`,
    after: rightAnswer(question, letter),
  }));
  place.removeClass('loading').empty().append(rows);
  loadImageUrl(rows);
  if (!choose) return;
  $(rows).on('click', '.option', ({ currentTarget, target }) => {
    // A tap on a picture enlarges it; a tap beside it chooses the option.
    if ($(target).closest('.photo').length) return;
    const element = $(currentTarget).closest('.question');
    choose(element.data('record'), currentTarget.getAttribute('question_options_id')!, element[0]!);
  });
}

/** Marks exactly these options of a question as chosen. */
export function markChosen(question: Question, element: HTMLElement, chosen: string[]): void {
  for (const option of question.options) {
    option.isChosen = chosen.includes(option.id);
    $(element)
      .find('.option')
      .filter((_, one) => one.getAttribute('question_options_id') === option.id)
      .toggleClass('active', option.isChosen)
      .attr('aria-pressed', String(option.isChosen));
  }
}
