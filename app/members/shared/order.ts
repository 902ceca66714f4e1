import { $, type ServerRecord, VekApi, VekApiUI } from 'core';
import { oneAtATime, type Order, request, rowsOf, sortBar, text } from 'kit';

/** Member lists keep their order in the phone's store under this key. */
export const sortKey = 'index_vip_order';

const stored = VekApi.getJson(VekApi.storage(sortKey));

/** The person's last choice holds for the next list too. */
export const order: Order = VekApi.isJSONNull(stored)
  ? { order_by: '0', order_type: '1' }
  : { order_by: text(stored, 'order_by'), order_type: text(stored, 'order_type') };

/** Servers name an option's fields in their own ways. Its place is then its code, and its first text its name. */
function readOption(option: ServerRecord, at: number) {
  const firstText = Object.values(option).find((value) => typeof value === 'string' && /[^\d\s]/.test(value));
  return {
    code: String(VekApi.getVal(option, 'sort_code', '1') ?? at),
    name: text(option, 'sort_name') || String(firstText ?? ''),
    direction: text(option, 'sort_type'),
  };
}

/** The orders that the server offers, its own first; none when they can't be read, which is shown. */
export async function askOrders(): Promise<ReturnType<typeof readOption>[]> {
  const result = await request((params) =>
    VekApi.invoke('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_VipQuerySort', params, null, false),
  );
  if (!result.success) void VekApiUI.showToast(result.msg || '加载排序条件列表失败');
  return rowsOf(result)
    .map(readOption)
    .filter(({ code, name }) => name && /^\d*$/.test(code));
}

/** Makes what fills the sort bar with these orders, unless they are there. Each choice is `order` from then on. */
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
