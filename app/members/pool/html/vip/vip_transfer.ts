import { $, createRows, definePage, GetDateStr, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, list, text, today } from 'kit';
import { phoneOf } from '../../../_facts';

const daysBack = 7;

/** Moves a row under the head of its day. An earlier page of the list may have brought that head. */
function putIntoDay(row: HTMLElement): void {
  const written = text($.data(row, 'record'), 'CREATE_DATE');
  const day = dayOf(written) || written;
  const known = $('.slide_par').filter((_, block) => $.data(block, 'record').day === day);
  const block = known.length ? known : $(createRows($('#day').html(), [{ day }])).insertBefore(row);
  block.children('.vek-slide-con').append(row);
}

/** The members who have lately got another home store: those who came to the user's store, and those who left it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list({
      service: 'mira-service-mobile/api/mobile/transfer/query',
      tabs: { 转入记录: 0, 转出记录: 1 },
      pageSize: 12,
      query: ({ page: pageIndex, size: pageSize, tab: type }) => ({
        pageIndex,
        pageSize,
        type,
        depotId: VekApi.getLoginUser().DEPARTID,
        date: `${GetDateStr(-daysBack)},${today()}`,
        method_type: 'GET',
      }),
      fields: (record: ServerRecord) => {
        const code = text(record, 'OLD_DEPARTMENT_USER_ID');
        return { phone: phoneOf(record), store: `${code && `[${code}]`}${text(record, 'OLD_DEPARTMENT_NAME')}` };
      },
      loaded({ page: number }) {
        $('.days > .row').toArray().forEach(putIntoDay);
        if (number === 1) $('.slide-ico').first().trigger('click');
      },
    });
  },
});
