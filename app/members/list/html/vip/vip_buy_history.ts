import { $, createRows, Dates, definePage, getTemplateHtml, html, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, money, rowsOf, text } from 'kit';

const { vip_id, query_type } = device.page.params;

const dateOf = (bill: ServerRecord) => text(bill, 'bill_create_date_');
const partsOf = (bill: ServerRecord, name: string) => rowsOf(VekApi.getVal(bill, name, '1'));

function fields(bill: ServerRecord): ServerRecord {
  const lines = partsOf(bill, 'chlist').map((line) => ({ ...line, billsub_sprice: money(text(line, 'billsub_sprice')) }));
  const services = partsOf(bill, 'vselist');
  return {
    amount: money(text(bill, 'bill_fsums')),
    chlist: getTemplateHtml($('#line').html(), lines),
    vselist: services.length ? getTemplateHtml($('#service').html(), services) : html`<div class="nodata">暂无服务记录</div>`,
  };
}

/** Moves a bill under the head of its day, which an earlier page may have brought. */
function putIntoDay(card: HTMLElement): void {
  const written = dateOf($.data(card, 'record'));
  const date = VekApi.getDate(written);
  const day = date ? Dates.format(date, 'yyyy.MM.dd') : written;
  const id = day.replace(/[.-]/g, '');
  const known = $('.order-group').filter((_, group) => group.id === id);
  const group = known.length ? known : $(createRows($('#group').html(), [{ id, day }])).insertBefore(card);
  group.children('.orders').append(card);
}

/** What an active member has bought in a period, day by day. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const depot_id = VekApi.getLoginUser().DEPARTID;
    list({
      service: 'keloBrelService.vipPush.PageQueryVipPushConsumeDetailListService',
      pageSize: 10,
      query: ({ page: pageindex, size: pagesize }) => ({ pageindex, pagesize, vip_id, depot_id, query_type }),
      rows: (result) => rowsOf(result).filter(dateOf),
      fields,
      loaded: () => $('.list > .card').toArray().forEach(putIntoDay),
    });
  },
});
