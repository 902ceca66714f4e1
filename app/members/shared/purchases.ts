// What a member has bought, bill by bill. Needs purchases.css. The template of the page's row has places for `lines` and
// `services`.
import { $, createRows, Dates, getTemplateHtml, html, type ServerRecord, VekApi, VekApiUI } from 'core';
import { money, rowsOf, text } from 'kit';
import markup from './purchases.html';

$(document.body).append(markup);

const partsOf = (bill: ServerRecord, name: string) => rowsOf(VekApi.getVal(bill, name, '1'));

/** The goods and the services of a bill, as markup. */
export function describePurchase(
  bill: ServerRecord,
  lineFields = (line: ServerRecord): ServerRecord => ({ billsub_sprice: money(text(line, 'billsub_sprice')) }),
): ServerRecord {
  const lines = partsOf(bill, 'chlist').map((line) => ({ ...line, ...lineFields(line) }));
  const services = partsOf(bill, 'vselist');
  return {
    amount: money(text(bill, 'bill_fsums')),
    chlist: getTemplateHtml(VekApiUI.getTemplateByID('line'), lines),
    vselist: services.length
      ? getTemplateHtml(VekApiUI.getTemplateByID('service'), services)
      : html`<div class="nodata">暂无服务记录</div>`,
  };
}

/**
 * For a list of the class `order-groups`: moves the newly drawn bills under the heads of their days. An earlier page of the list
 * may have brought a head. `date` names the field with the day.
 */
export function groupByDay(list: HTMLElement, date: string): void {
  for (const card of $(list).children('.card').toArray()) {
    const written = text($.data(card, 'record'), date);
    const found = VekApi.getDate(written);
    const day = found ? Dates.format(found, 'yyyy.MM.dd') : written;
    const id = day.replace(/[.-]/g, '');
    const known = $(list)
      .children('.order-group')
      .filter((_, group) => group.id === id);
    const group = known.length ? known : $(createRows(VekApiUI.getTemplateByID('day'), [{ id, day }])).insertBefore(card);
    group.children('.orders').append(card);
  }
}
