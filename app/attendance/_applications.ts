// Lists and details of applications, for make-up clocks and for special attendance alike.
import { $, html, type Markup, type ServerRecord, Vek, VekApiUI } from 'core';
import { latest, list, request, save, shortTime, text } from 'kit';
import { depotId, userId, userType } from './_user';

const states: Record<string, [label: string, look: string]> = {
  0: ['待审批', 'waiting'],
  1: ['已同意', 'success'],
  2: ['已拒绝', 'danger'],
  '-1': ['已撤回', ''],
};

export function stateFields(state: string) {
  const [stateLabel = '', stateLook = ''] = states[state] ?? [];
  return { stateLabel, stateLook, isPending: state === '0' };
}

/**
 * For example "01-05 09:30 ~ 17:30". The end has its day only if that is another one. An end at 00:00 means that its day isn't
 * included. On a narrow phone the line breaks between the two times.
 */
function spanOf(row: ServerRecord): Markup {
  const year = `${new Date().getFullYear()}-`;
  const [from, to] = ['startDate', 'endDate'].map((name) => text(row, name).slice(0, 16).replace(year, ''));
  const day = from!.split(' ')[0];
  return html`<time class="text-ov">${from}</time> ~ <time class="text-ov">${to!.replace(`${day} `, '')}</time>`;
}

export const approverTabs = { 待审批: '0', 已审批: '1,2' };

/** The parameters with which an approver asks for the applications that he has to decide. */
export const approver = { user_id: userId, depotId, roleGrade: { 2: '0', 0: '1' }[String(userType)] ?? '-1' };

/** Answers the text of the page's search box, and takes away the blanks around it. */
export function takeSearch(): string {
  const box = $('.input-con .ipt');
  const search = String(box.val()).trim();
  box.val(search).trigger('input');
  return search;
}

interface ApplicationList {
  /** The `state` that each tab asks for. One of them is "待审批". */
  tabs: Record<string, string>;
  service: string;
  query: () => ServerRecord;
  countService: string;
  /** The parameters for `countService`, if they aren't those of `query`. */
  countQuery?: ServerRecord;
  /** The field of a row that has the application's state. */
  stateField: string;
}

/** Fills the page's list, and shows in the tab "待审批" how many applications wait. Answers a function that loads both anew. */
export function listApplications(options: ApplicationList): () => void {
  const { tabs, service, query, countService, countQuery, stateField } = options;
  let formerState = Object.values(tabs)[0];
  const readCount = latest(() => request(countService, countQuery ?? query()));

  async function getdSpNums(): Promise<void> {
    const result = await readCount();
    if (!result) return;
    const isCount = result.success && Vek.isNumber(result.data);
    $('.vektab[val="0"] .vektabname').text(isCount ? `待审批(${result.data})` : '待审批');
  }

  function getPageDatas(params: ServerRecord) {
    // Whenever the same tab starts anew, also by a pull or a retry, the count is asked for too. A change to another tab doesn't
    // alter it.
    if (params.pageindex === 1 && params.state === formerState) void getdSpNums();
    formerState = params.state;
    return request(service, params);
  }

  const { reload } = list({
    service: getPageDatas,
    tabs,
    pageSize: 15,
    query: ({ tab: state, page: pageindex, size: pageSize }) => ({ ...query(), state, pageindex, pageSize }),
    fields: (row) => ({
      ...stateFields(text(row, stateField)),
      span: spanOf(row),
      lateClasses: text(row, 'lateClasses').replace(`${new Date().getFullYear()}-`, ''),
      applicationTime: shortTime(text(row, 'applicationTime')),
    }),
  });
  VekApiUI.addEventCallback('refresh', reload);
  return reload;
}

export const refreshOpener = (): void => void VekApiUI.callFunction(device.page.params.preWin, 'content', 'refresh');

/** The ways to end a pending application, by the state that each leads to. */
const ends: Record<string, { confirm: string; done: string; failed: string }> = {
  1: { confirm: '您确定要同意吗?', done: '同意成功', failed: '同意失败' },
  2: { confirm: '您确定要拒绝吗?', done: '拒绝成功', failed: '拒绝失败' },
  '-1': { confirm: '您确定要撤回吗?', done: '撤回成功', failed: '撤回失败' },
};

interface Decision {
  /** The state that the application gets. */
  state: string;
  service: string;
  params: ServerRecord;
  /** The words for the success, where a page has others than usual. */
  done?: string;
  tellOpener?: () => void;
}

/** Ends a pending application after asking, tells the page that has opened this one, and closes the window. */
export async function decide({
  state,
  service,
  params,
  done = ends[state].done,
  tellOpener = refreshOpener,
}: Decision): Promise<void> {
  const { confirm, failed } = ends[state];
  if (!(await save({ service, params, confirm, failed }))) return;
  $('.foot-bar .btn').prop('disabled', true);
  // This comes before the pause, because the user may leave the page during it.
  tellOpener();
  await VekApiUI.showToast(done, 1000);
  device.windows.close();
}
