import { $, type ServerRecord, VekApi, VekApiUI } from 'core';
import { oneAtATime, type Order, request, rowsOf, sortBar, text } from 'kit';
import { memberList, sortKey } from '../_memberList';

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

/** Fills the sort bar with the orders that the server offers, unless they are there. */
export const loadSortFilter = oneAtATime(async () => {
  if ($('.order-item').length) return;
  const result = await request((params) =>
    VekApi.invoke('Vek.Mobile.API.dll/Vek.Mobile.API/Mobile_Output_VipQuerySort', params, null, false),
  );
  if (!result.success) return void VekApiUI.showToast(result.msg || '加载排序条件列表失败');
  const options = rowsOf(result)
    .map(readOption)
    .filter(({ code, name }) => name && /^\d*$/.test(code));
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
      memberList.refresh();
    },
  });
});
