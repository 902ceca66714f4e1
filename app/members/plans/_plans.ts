import { $, type ServerRecord, VekApi, VekApiUI } from 'core';
import { covered, oneAtATime, request, save, text } from 'kit';

export const plans = 'keloBrelService.service_plan';

const { vip_id, vip_name, crade_name, vip_code, vip_photo, msg, plan_id } = device.page.params;

/** The member whom the page's plans are for, as one page hands her to the next. */
export const member = { vip_id, vip_name, crade_name, vip_code, vip_photo };

/** Both kinds of plans share some services, which tell them by this. */
const kinds = { plan: 0, insert: 1 };

/** The window with a member's plans of one kind. */
type PlanList = keyof typeof kinds;

const codes: Record<string, [type: string, state: string]> = {
  待审批: ['0', '一'],
  已审批: ['2', '√'],
  已销售: ['1', '&'],
  已到店: ['1', '&'],
  已总结: ['1', '√'],
};

/** How a state looks. One that the app doesn't know speaks for itself. */
export function lookOf(state: string): { type: string; state: string } {
  const [type, mark] = codes[state] ?? [state, state];
  return { type, state: mark };
}

/** A text as the server keeps those of plans: in one line. */
export const oneLine = (words: string): string => words.replace(/[\r\n]/g, '').trim();

/** Opens what adds a plan, unless one of this kind waits for its summary. */
export const addTo = (list: PlanList, open: () => unknown): (() => Promise<void>) =>
  oneAtATime(async () => {
    const result = await covered(request(`${plans}.VipReturnIssummaryQueryService`, { vip_id, n: kinds[list] }));
    if (result.success) await open();
    else void VekApiUI.showToast(result.unanswered ? result.msg || '查询数据失败' : '您还有未总结的计划,不能添加');
  });

interface Change extends Omit<Parameters<typeof save>[0], 'close'> {
  list: PlanList;
  done: string;
  /** The window closes while the toast is still there. */
  atOnce?: boolean;
  saved?: () => void;
}

let isDone = false;

/** Changes a plan. The member's list, if it is open, shows that at once, and this window closes. */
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

/** Sums a plan up: it is closed then. */
export const sumUp = (list: PlanList, summary: string, more?: ServerRecord, failed?: () => string): Promise<void> =>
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
    failed: failed ?? '总结失败',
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

/** Who saved it last may delete it while it waits for its approval. */
export const mayDelete = (plan: ServerRecord): boolean =>
  msg === '待审批' && text(plan, 'create_name') === VekApi.getLoginUser().USERNAME;

/** Shows the footer with these of its buttons. */
export function offer(...buttons: (string | false)[]): void {
  const names = buttons.filter(Boolean);
  $('.foot-bar')
    .toggleClass('dn', !names.length)
    .children()
    .each((_, button) => void $(button).toggleClass('dn', !names.includes(button.getAttribute('tap')!)));
}
