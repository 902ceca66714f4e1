import { $, type ServerRecord, VekApi, VekApiUI } from 'core';
import { covered, oneAtATime, request, save, text } from 'kit';

export const plans = 'keloBrelService.service_plan';

const { vip_id, vip_name, crade_name, vip_code, vip_photo, msg, plan_id } = device.page.params;

/** The member whom the page's plans are for. Each page hands these fields to the next. */
export const member = { vip_id, vip_name, crade_name, vip_code, vip_photo };

/** Some services serve both kinds of plans. This code tells them which kind is meant. */
const kinds = { plan: 0, insert: 1 };

/** The name of the window that lists a member's plans of one kind. */
type PlanList = keyof typeof kinds;

const codes: Record<string, [type: string, state: string]> = {
  待审批: ['0', '一'],
  已审批: ['2', '√'],
  已销售: ['1', '&'],
  已到店: ['1', '&'],
  已总结: ['1', '√'],
};

/** How a state is shown. A state that the app doesn't know is shown as its own text. */
export function lookOf(state: string): { type: string; state: string } {
  const [type, mark] = codes[state] ?? [state, state];
  return { type, state: mark };
}

/** The server keeps the texts of plans in one line. */
export const oneLine = (words: string): string => words.replace(/[\r\n]/g, '').trim();

/** Opens the page that adds a plan, unless the member has a plan of this kind that isn't summed up yet. */
export const addTo = (list: PlanList, open: () => unknown): (() => Promise<void>) =>
  oneAtATime(async () => {
    const result = await covered(request(`${plans}.VipReturnIssummaryQueryService`, { vip_id, n: kinds[list] }));
    if (result.success) await open();
    else void VekApiUI.showToast(result.unanswered ? result.msg || '查询数据失败' : '您还有未总结的计划,不能添加');
  });

interface Change extends Omit<Parameters<typeof save>[0], 'close'> {
  list: PlanList;
  done: string;
  /** The window closes without waiting for the toast to end. */
  atOnce?: boolean;
  saved?: () => void;
}

let isDone = false;

/** Changes a plan and closes the window. If the list of the member's plans is open, it shows the change at once. */
export async function change({ list, done, atOnce, saved, ...options }: Change): Promise<void> {
  if (isDone || !(await save({ repeatable: true, ...options }))) return;
  isDone = true;
  $('.foot-bar .btn').prop('disabled', true);
  void VekApiUI.callFunction(list, 'content', 'getPageDatas');
  saved?.();
  const told = VekApiUI.showToast(done);
  if (!atOnce) await told;
  device.windows.close();
}

/** Saves the summary of a plan, which closes the plan. */
export const sumUp = (list: PlanList, summary: string, more?: ServerRecord): Promise<void> =>
  change({
    list,
    service: `${plans}.IsSummaryReturnAndTouchUpdateService`,
    params: {
      plan_id,
      summary,
      summary_name: VekApi.getLoginUser().USERNAME,
      n: kinds[list],
      ...more,
    },
    done: '总结成功',
    failed: '总结失败',
    atOnce: true,
  });

export const deletePlan = (list: PlanList, confirm?: Change['confirm']): Promise<void> =>
  change({
    list,
    service: `${plans}.ReturnAndTouchPlanDelService`,
    params: { plan_id, n: kinds[list] },
    confirm,
    done: '删除成功',
    failed: '删除失败',
    atOnce: true,
  });

/** Until the plan is approved, the clerk who saved it last may delete it. */
export const mayDelete = (plan: ServerRecord): boolean =>
  msg === '待审批' && text(plan, 'create_name') === VekApi.getLoginUser().USERNAME;

/** Shows the footer with only these of its buttons. */
export function offer(...buttons: (string | false)[]): void {
  const names = buttons.filter(Boolean);
  $('.foot-bar')
    .toggleClass('dn', !names.length)
    .children()
    .each((_, button) => void $(button).toggleClass('dn', !names.includes(button.getAttribute('tap')!)));
}
