import { $, type ServerRecord, VekApi, VekApiUI } from 'core';
import { oneAtATime, type Order, request, rowsOf, sortBar, text } from 'kit';

/** Member lists keep their order in the phone's store under this key. */
export const sortKey = 'index_vip_order';

const stored = VekApi.getJson(VekApi.storage(sortKey));

/** The order that the user has chosen last. It holds for the next list too. */
export const order: Order = VekApi.isJSONNull(stored)
  ? { order_by: '0', order_type: '1' }
  : { order_by: text(stored, 'order_by'), order_type: text(stored, 'order_type') };

/**
 * Some servers name the fields of an option in their own ways. Then the option's position is taken as its code, and its first
 * text as its name.
 */
function readOption(option: ServerRecord, at: number) {
  const firstText = Object.values(option).find((value) => typeof value === 'string' && /[^\d\s]/.test(value));
  return {
    code: String(VekApi.getVal(option, 'sort_code', '1') ?? at),
    name: text(option, 'sort_name') || String(firstText ?? ''),
    direction: text(option, 'sort_type'),
  };
}

/**
 * The orders that the server offers, beginning with the one that it uses by itself. The list is empty when the orders can't be
 * read, which is shown.
 */
export async function askOrders(): Promise<ReturnType<typeof readOption>[]> {
  const result = await request((params) =>
    VekApi.invoke('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_VipQuerySort', params, null, false),
  );
  if (!result.success) void VekApiUI.showToast(result.msg || '加载排序条件列表失败');
  return rowsOf(result)
    .map(readOption)
    .filter(({ code, name }) => name && /^\d*$/.test(code));
}

/**
 * Answers a function that fills the sort bar with the server's orders, unless they are there. Each choice of the user is kept in
 * `order`.
 */
export const sortFilter = (changed: () => unknown): (() => Promise<void>) =>
  oneAtATime(async () => {
    if ($('.order-item').length) return;
    const options = await askOrders();
    if (!options.length) return;
    sortBar({
      heads: Object.fromEntries(options.map(({ name, code }) => [name, code])),
      by: options.find(({ code }) => code === order.order_by)?.code,
      rising: options
        .filter(({ code, direction }) => (code === order.order_by ? order.order_type : direction) === '0')
        .map(({ code }) => code),
      keptAs: sortKey,
      changed(chosen) {
        Object.assign(order, chosen);
        changed();
      },
    });
  });
