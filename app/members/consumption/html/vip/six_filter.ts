import { type RequestResult, VekApiUI } from 'core';
import { filterPanel, request, rowsOf, text } from 'kit';
import { asked, counts, dataService } from '../../_counts';

const { params } = device.page;

let cardTypes: Promise<RequestResult> | undefined;
/** The chosen card type. The chips can't keep it, because they are drawn anew for each count. */
let vip_card_id = text(params, 'vip_card_id');

async function cardGroup() {
  const { query_type } = page.getSelects();
  cardTypes ??= request(dataService, asked(text(params, 'timetype'), text(params, 'role_id')));
  const { success, msg, data } = await cardTypes;
  if (!success) {
    cardTypes = undefined;
    return void VekApiUI.showToast(msg || '获取卡类型失败');
  }
  const { field } = counts.find(({ code }) => code === query_type) ?? counts[0]!;
  const items = rowsOf(data).map((row) => {
    const value = text(row, 'viptype_id');
    return { name: `${text(row, 'viptype_name')}(${text(row, field)})`, value, SELECTED: value === vip_card_id ? '1' : '0' };
  });
  // If there are no card types, the list keeps the one that it has.
  if (!items.length) items.push({ name: '暂无数据', value: vip_card_id, SELECTED: '1' });
  return { code: 'vip_card_id', name: '卡类型', items };
}

/** Asks which count of the six rates a list shows, and for which card type. */
export const page = filterPanel(
  () => [{ code: 'query_type', name: '会员', items: counts.map(({ name, code }) => ({ name, value: code })) }, cardGroup],
  {
    hasAll: false,
    onTap(code) {
      if (code === 'query_type') page.reload(1);
      else vip_card_id = page.getSelects().vip_card_id!;
    },
  },
);
