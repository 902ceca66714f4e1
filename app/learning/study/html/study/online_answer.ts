import { $, createRows, definePage, html, recordOf, type RequestResult, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { covered, draw, failureBlock, inTime, number, onDoubt, oneAtATime, request, save, text } from 'kit';
import { type ChoiceSaver, saveChoices } from '../../_choices';
import { groupsOf, hasRightAnswers, questionsOf } from '../../_exam';
import { chosenOf, drawQuestions, type Question } from '../../_questions';

const { params } = device.page;
const services = 'mira-service-mobile/api/mobile/examscheme/app';
const numerals = '一二三四五六七八九十';
const kinds: Record<string, string> = { 0: '、单项选题', 1: '、多项选题' };
const isFinished = () => String(params.recordState) === '0';

let recordId = '';
let questions: Question[] = [];
let questionCount = 0;
let choices: ChoiceSaver | undefined;
let taps = 0;

/** An online test. Each choice is saved at once. After the submission the page shows the answers with the score. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // After a failed submission the server knows whether the test is still open.
    onDoubt(() => page.readAnew());
    void page.loadData();
  },

  ask(): Promise<RequestResult> {
    const { USERID: userId } = VekApi.getLoginUser();
    return request(`${services}/querysub`, { schemeId: params.schemeId ?? '', userId, type: isFinished() ? '1' : '0' });
  },

  async loadData(): Promise<void> {
    const result = await covered(page.ask());
    if (result.success) return page.show(recordOf(result.data));
    // Without an answer the test may still be there, so the window stays open.
    if (result.unanswered) return page.offerRetry(result);
    void VekApiUI.showToast(result.msg || '查询数据失败', 1000);
    setTimeout(() => device.windows.close(), 1000);
  },

  offerRetry(result: RequestResult) {
    $('.foot-bar').addClass('dn');
    $('.groups')
      .empty()
      .append(failureBlock('nodata failed', result, page.loadData));
  },

  /**
   * Reads the test again, as it may have changed or been submitted on another phone. If the user goes on answering meanwhile,
   * nothing is redrawn.
   */
  readAnew: oneAtATime(async () => {
    const before = taps;
    // The first call waits for running requests, and the second sends what they have left. Unsaved choices would lose their
    // marks here.
    await choices?.settle();
    if ((await choices?.settle()) === false) return;
    const { success, data } = await page.ask();
    if (success && taps === before) await page.show(recordOf(data));
  }),

  async show(test: ServerRecord | undefined): Promise<void> {
    if (!isFinished() && hasRightAnswers(test)) return page.showFinished();
    const groups = groupsOf(test);
    recordId = text(test, 'recordId');
    choices = saveChoices(services, recordId, page.readAnew);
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
    const cards = groups.map((group, at) => {
      const own = questionsOf(group);
      const heading = `${numerals[at] ?? at + 1}${kinds[text(group, 'type')] ?? '、判断题'}（共${own.length}道题）`;
      const [card] = createRows($('#group').html(), [group], () => ({ heading }));
      drawQuestions($(card!).find('.questions'), own, {
        title: ({ text: name, score }: Question & { score?: string }, nth) =>
          html`${nth + 1}、${name}<span class="unit">（${score}分）</span>`,
        choose: isFinished() ? undefined : page.choose,
      });
      questions.push(...own);
      questionCount += number(group, 'questNum');
      return card!;
    });
    // All cards are exchanged at once: if the page were short for a moment, it would scroll to the top.
    $('.groups')
      .empty()
      .append(cards.length ? cards : '<div class="nodata">暂无数据</div>');
  },

  choose(...tapped: Parameters<ChoiceSaver['choose']>) {
    taps++;
    choices?.choose(...tapped);
  },

  onSave: oneAtATime(async () => {
    const open = questions.slice(0, questionCount).findIndex((question) => !chosenOf(question).length);
    if (open >= 0) {
      $('.question')[open]?.scrollIntoView({ block: 'center', behavior: 'smooth' });
      return void VekApiUI.showToast('请做完所有的题目');
    }
    if (!(await covered(choices!.settle()))) return;
    const submitted = await save({
      service: `${services}/submit/answer`,
      params: { recordId, sendId: params.sendId ?? '' },
      confirm: { showHead: false, msg: '确定要提交吗？' },
      failed: '提交失败',
    });
    if (!submitted) return;
    // However the user closes the result, the submitted test becomes read-only.
    const name = `${device.page.window}_attendance_success`;
    await VekApiUI.ask({ url: 'html/study/online_success', name, params: { data: submitted.data } });
    await page.showFinished();
    window.scrollTo({ top: 0, behavior: 'smooth' });
  }),

  /** Waits up to two seconds for the last choices to be saved. If that fails, the user is asked before the window closes. */
  async onKeyBackCall(): Promise<boolean> {
    if (!choices || (await inTime(choices.settle(), 2000))) return true;
    const question = { msg: '有答案还没有保存成功，离开后需要重新选择', cancelText: '继续答题', sureText: '离开' };
    return Boolean(await VekApiUI.confirmPop({ showHead: false, ...question }));
  },
});
