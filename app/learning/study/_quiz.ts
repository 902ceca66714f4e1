// A quiz that shows one question at a time, with or without a time limit. The page needs a `<div class="questions"></div>`.
import { $, definePage, html, type RequestResult, type ServerRecord, VekApiUI } from 'core';
import { oneAtATime } from 'kit';
import { loadQuestions } from './_answers';
import { type Clock, startClock } from './_clock';
import { chosenAfter, chosenOf, drawQuestions, kindNames, markChosen, type Question } from './_questions';
import markup from './_quiz.html';

$('.questions').replaceWith(markup);

export interface Answer {
  questions_id: string;
  /** The ids of the chosen options, joined by ",". */
  question_options_id: string;
}

interface QuizOptions {
  ask: () => Promise<RequestResult>;
  read: (record: ServerRecord) => Question;
  /**
   * Submits the answers, and waits until the user has closed the result. Answers false if the server hasn't taken the
   * answers.
   */
  submit: (quiz: Quiz) => Promise<false | void>;
}

export interface Quiz {
  /** The answers in the order in which the user gave them. An answer can be empty after the user has removed it. */
  answers(): Answer[];
  isComplete(): boolean;
  /** Ends the time limit. */
  stopClock(): void;
}

export function startQuiz({ ask, read, submit }: QuizOptions): void {
  const answers = new Map<string, string>();
  let questions: Question[] = [];
  let current = 0;
  let clock: Clock | undefined;

  const quiz: Quiz = {
    answers: () => [...answers].map(([questions_id, question_options_id]) => ({ questions_id, question_options_id })),
    isComplete: () => questions.every(({ id }) => answers.get(id)),
    stopClock: () => clock?.stop(),
  };

  function show(at: number): void {
    const question = questions[at];
    if (!question) return;
    current = at;
    drawQuestions($('.questions'), [question], {
      title: () => html`${at + 1}、${question.text}`,
      choose(_, optionId, element) {
        if (!(question.kind in kindNames)) return;
        markChosen(question, element, chosenAfter(question, optionId));
        answers.set(question.id, chosenOf(question).join(','));
      },
    });
    $('.kind-name').text(kindNames[question.kind] ?? '');
    if (!(question.kind in kindNames)) void VekApiUI.showToast('无效的题目类型');
    $('.position').text(`${at + 1}/${questions.length}`);
    const isLast = at === questions.length - 1;
    $('[tap="onLeftIconClick"]').prop('disabled', at === 0);
    $('[tap="onRightIconClick"]').toggleClass('dn', isLast);
    $('[tap="select"]').toggleClass('dn', !isLast);
    $('.foot-bar').removeClass('dn');
  }

  definePage({
    onLeftIconClick: () => show(current - 1),
    onRightIconClick: () => show(current + 1),
    // Answers that are submitted just before the end are in time.
    select: oneAtATime(() => clock!.wait(() => submit(quiz))),
    showTips: () =>
      void VekApiUI.alertPop({ showHead: false, msg: '答题时间结束后无法答题或提交答案，请在规定时间内答题并提交答案' }),
    onKeyBackCall: () => void VekApiUI.sendEvent('onRefreshTaskInfoDetails'),
  });

  void loadQuestions('.questions', ask, (records) => {
    questions = records.map(read).filter(({ id }) => id);
    for (const question of questions) {
      const chosen = chosenOf(question).join(',');
      if (chosen) answers.set(question.id, chosen);
    }
    show(0);
    // The clock starts when the questions are there: loading them doesn't cost time.
    clock = startClock(device.page.params.answer_time);
  });
}
