import { $, createRows, definePage, html, recordOf, rowsOf, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { draw, flag, number, onDoubt, oneAtATime, request, save, text } from 'kit';
import { type ChoiceSaver, saveChoices } from '../../_choices';
import { chosenOf, drawQuestions, letterOf, type Question } from '../../_questions';

const { params } = device.page;
const services = 'mira-service-mobile/api/mobile/examscheme/app';
const numerals = '一二三四五六七八九十';
const kinds: Record<string, string> = { 0: '、单项选题', 1: '、多项选题' };
const isFinished = () => String(params.recordState) === '0';

interface ExamQuestion extends Question {
  score: string;
  /** Letters of the right options; empty while the test is open. */
  rightLetters: string;
  wasRight: boolean;
}

let recordId = '';
let questions: ExamQuestion[] = [];
let questionCount = 0;
let choices: ChoiceSaver | undefined;

const listIn = (record: unknown, name: string) => rowsOf(Vek.getVal(record, name, '1'));

function readQuestion(record: ServerRecord): ExamQuestion {
  const rightIds = Vek.getVal(record, 'trueAnswers', '1');
  const right = (Array.isArray(rightIds) ? rightIds : String(rightIds ?? '').split(',')).map(String);
  const options = listIn(record, 'opsList').map((option) => ({
    id: text(option, 'optionId'),
    text: text(option, 'content'),
    picture: text(option, 'imgUrl'),
    isChosen: number(option, 'isAnswer') === 1,
  }));
  return {
    id: text(record, 'questionId'),
    kind: text(record, 'multi'),
    text: text(record, 'content'),
    pictures: listIn(record, 'imgList').flatMap((picture) => text(picture, 'imgUrl') || []),
    options,
    score: text(record, 'questionScore'),
    rightLetters: options.map(({ id }, at) => (right.includes(id) ? letterOf(at) : '')).join(''),
    wasRight: flag(record, 'isTrueQuest'),
  };
}

/** They are told only once the test was handed in, wherever it was opened from. */
const hasRightAnswers = (groups: ServerRecord[]) =>
  groups.some((group) => listIn(group, 'questList').some((question) => readQuestion(question).rightLetters));

const rightAnswer = ({ rightLetters, wasRight }: ExamQuestion) =>
  rightLetters ? html`<div class="right-answer" is_true="${wasRight ? 1 : 0}">正确答案：${rightLetters}</div>` : undefined;

/** An online test: answered choice by choice, and once it was handed in to be read with its score. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // The server knows whether the test is still open.
    onDoubt(() => page.loadData(true));
    void page.loadData();
  },

  /** What is shown already stays when the server can't be reached. */
  async loadData(isShown = false): Promise<void> {
    VekApiUI.loader.show();
    const { USERID: userId } = VekApi.getLoginUser();
    const asked = { schemeId: params.schemeId ?? '', userId, type: isFinished() ? '1' : '0' };
    const { success, msg, data } = await request(`${services}/querysub`, asked).finally(() => VekApiUI.loader.hide(0));
    if (!success && isShown) return;
    if (!success) {
      void VekApiUI.showToast(msg || '查询数据失败', 1000);
      setTimeout(() => device.windows.close(), 1000);
      return;
    }
    const test = recordOf(data);
    const groups = listIn(test, 'questList');
    if (!isFinished() && hasRightAnswers(groups)) return page.showFinished();
    recordId = text(test, 'recordId');
    choices = saveChoices(services, recordId);
    $('.foot-bar').toggleClass('dn', isFinished() || !groups.length);
    $('.figures').toggleClass('dn', !isFinished());
    if (isFinished()) draw('.figures', 'summary', recordOf(Vek.getVal(test, 'schemeRec', '1')) ?? {});
    page.drawGroups(groups);
  },

  async showFinished(): Promise<void> {
    params.recordState = 0;
    await page.loadData();
  },

  drawGroups(groups: ServerRecord[]) {
    questions = [];
    questionCount = 0;
    $('.groups').empty();
    if (!groups.length) $('.groups').html(html`<div class="nodata">暂无数据</div>`);
    groups.forEach((group, at) => {
      const own = listIn(group, 'questList').map(readQuestion);
      const heading = `${numerals[at] ?? at + 1}${kinds[text(group, 'type')] ?? '、判断题'}（共${own.length}道题）`;
      const [card] = createRows($('#group').html(), [group], () => ({ heading }));
      drawQuestions($(card!).find('.questions'), own, {
        title: ({ text: name, score }: Question & { score?: string }, nth) =>
          html`${nth + 1}、${name}<span class="unit">（${score}分）</span>`,
        after: (question) => rightAnswer(question as ExamQuestion),
        choose: isFinished() ? undefined : (...tapped) => choices?.choose(...tapped),
      });
      $('.groups').append(card!);
      questions.push(...own);
      questionCount += number(group, 'questNum');
    });
  },

  onSave: oneAtATime(async () => {
    VekApiUI.loader.show();
    const areKept = await choices?.settle().finally(() => VekApiUI.loader.hide(0));
    if (!areKept) return;
    if (!questions.slice(0, questionCount).every((question) => chosenOf(question).length)) {
      return void VekApiUI.showToast('请做完所有的题目');
    }
    const submitted = await save({
      service: `${services}/submit/answer`,
      params: { recordId, sendId: params.sendId ?? '' },
      confirm: { showHead: false, msg: '确定要提交吗？' },
      failed: '提交失败',
    });
    if (!submitted) return;
    // However the result is left: what was handed in can't be answered any more.
    const name = `${device.page.window}_attendance_success`;
    await VekApiUI.ask({ url: 'html/study/online_success', name, params: { data: submitted.data } });
    await page.showFinished();
    window.scrollTo({ top: 0, behavior: 'smooth' });
  }),

  /** The last choices may still be on their way. Without a network nobody waits for them long. */
  async onKeyBackCall(): Promise<void> {
    await Promise.race([choices?.settle(), new Promise((resolve) => setTimeout(resolve, 2000))]);
  },
});
