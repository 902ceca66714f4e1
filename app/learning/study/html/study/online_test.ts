import { Dates, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { type List, list, text } from 'kit';

const all = '-2';
const toDo = '1';
const filters = [
  { name: '全部', value: all, type: '0' },
  { name: '已完成', value: '0', type: '1' },
  { name: '待完成', value: toDo, type: '2' },
  { name: '未完成', value: '2', type: '3' },
];
const states: Record<string, [name: string, look: string]> = { 0: ['已完成', 'success'], 1: ['待完成', 'waiting'] };
let tests: List<ServerRecord>;

/** Whether the test is over. An end without a time means the beginning of that day. */
function hasEnded(test: ServerRecord): boolean {
  const end = Dates.getDate(text(test, 'SCHEME_ENDDATE'));
  return end !== null && Date.now() >= end.getTime();
}

/** The online tests that head office has sent to the user. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    VekApiUI._d_chooseDateType = toDo;
    tests = list({
      service: 'mira-service-mobile/api/mobile/examscheme/app/query',
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize, dates }) => ({
        pageIndex,
        pageSize,
        userId: VekApi.getLoginUser().USERID,
        type: dates.type || all,
      }),
      fields(test) {
        const isOver = hasEnded(test);
        const [RECORDSTATE, look] = states[text(test, 'RECORD_STATE')] ?? ['未完成', 'warning'];
        return {
          STATE: isOver ? '已结束' : '进行中',
          SCHEME_STATE: isOver ? '1' : '0',
          RECORDSTATE,
          look,
        };
      },
    });
    VekApiUI.onWindowShow(tests.refresh);
    for (const event of ['onRefresh', 'backRefresh']) VekApiUI.addEventCallback(event, tests.refresh);
  },

  async onRightBtnClick() {
    const chosen = await VekApiUI.chooseDateType({ items: filters, position: 'topRight', marginRight: 8 });
    if (chosen) void VekApiUI.callFunction(device.page.window, '', 'changeRightBtnText', ['state_filter', chosen.name]);
  },

  /** Opens a test. A finished test can always be opened, and an open one even before it begins, but not after its end. */
  onClickMsg(test: ServerRecord) {
    const recordState = text(test, 'RECORD_STATE');
    if (!Dates.getDate(text(test, 'SCHEME_BEGDATE'))) return;
    if (recordState !== '0' && hasEnded(test)) return void VekApiUI.showToast('答题时间已结束！');
    VekApiUI.openWindow('base', 'study_online_answer', {
      title: '线上答题',
      content: 'html/study/online_answer',
      schemeId: text(test, 'SCHEME_ID'),
      sendId: text(test, 'SEND_ID'),
      recordState,
    });
  },
});
