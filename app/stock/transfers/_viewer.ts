/*
 * Shows one bill for reading, its head and its lines, each read by its own request. `showBill`
 * puts the markup in place and starts both reads, and a pull on the header repeats them. The
 * `BillKind` decides which services are asked and which facts appear. Each half draws its own
 * result or offers a retry, so one can fail while the other is shown.
 */
import { $, definePage, onSlideIcoClick, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { draw, latest, money, number, recordOf, request, rowsOf, stateLook, text } from 'kit';
import type { BillKind } from './_kinds';
import markup from './_viewer.html';

const { params } = device.page;
const bill = { p0670_id: text(params, 'p0670_id'), depot_id: VekApi.getLoginUser().DEPARTID };
/**
 * Two separate wrappers, so that a read of the lines doesn't displace one of the head.
 */
const [readHead, readLines] = [latest(request), latest(request)];

/** Says what is missing, and loads it again at a tap. A failure has other words than a bill without goods. */
function offerRetry(place: JQuery, { success, msg }: RequestResult, retry: () => unknown): void {
  const words = success ? '暂无数据，点击重新获取' : `${msg || '查询数据失败'}，点击重新获取`;
  const note = $('<div class="nodata" tap="" role="button">').toggleClass('failed', !success).text(words);
  place
    .removeClass('loading')
    .empty()
    .append(note.on('click', () => void retry()));
}

/**
 * Checks the icon first, so that a refresh leaves an open section alone.
 */
function unfold(section: string): void {
  if (!$(section).find('.slide-ico').hasClass('dw')) void onSlideIcoClick($(section));
}

/**
 * With a difference the received figures are shown, otherwise the sent ones. For 10 sent and a
 * difference of -2 the note says "发货 10 件，少收 2 件".
 */
const lineFields = (line: ServerRecord) => {
  const [difference, remark] = [number(line, 'DIFF_NUM'), text(line, 'DIFF_REMARK', 'BILLSUB_REMARK')];
  const changed = difference
    ? `发货 ${number(line, 'BILLSUB_NUMS')} 件，${difference < 0 ? '少收' : '多收'} ${Math.abs(difference)} 件`
    : '';
  return {
    name: text(line, 'style_name', 'clothing_id'),
    pieces: number(line, difference ? 'GET_NUMS' : 'BILLSUB_NUMS'),
    amount: money(text(line, difference ? 'GET_SSUM' : 'BILLSUB_SSUM')),
    note: [changed, remark].filter(Boolean).join(' · '),
  };
};

/** Shows a bill for reading only. If its kind is unknown, only its lines are shown. */
export function showBill(kind?: BillKind, loaded?: (head: ServerRecord) => void): void {
  const page = definePage({
    refresh() {
      void page.getOrderInfos();
      void page.getOrderSubs();
    },

    async getOrderInfos() {
      $('.info').toggleClass('dn', !kind);
      if (!kind) return;
      const result = await readHead(kind.head, bill);
      if (!result) return;
      const record = result.success ? recordOf(result.data) : undefined;
      // Only an empty text or exactly "0" drops a fact; "0.00" would stay.
      const facts = Object.entries(kind.facts).flatMap(([field, name]) => {
        const value = text(record, field);
        return value && value !== '0' ? [{ name, value: field === 'BILL_SSUM' ? money(value) : value }] : [];
      });
      const state = text(record, 'STATE_NAME');
      // Replaces the whole class, so the look of an earlier state can't linger after a refresh.
      $('.info .state')
        .text(state)
        .attr('class', `tag state ${stateLook(state)}`);
      // Called after each successful read, so also on every refresh.
      if (record) loaded?.(record);
      if (facts.length) draw('.facts', 'fact', facts);
      else offerRetry($('.facts'), result, page.refresh);
      unfold('.info');
    },

    async getOrderSubs() {
      // Only an empty place shows the loading mark; on a refresh the old lines stay until the
      // answer comes.
      $('.lines:empty').addClass('loading');
      unfold('.goods');
      // A kind without its own lines service, or no kind at all, uses the common one, which also
      // takes `bill_id`.
      const result = kind?.lines
        ? await readLines(kind.lines.code, { ...bill, ...kind.lines.part })
        : await readLines('com.kelo.service.comment.QueryBillDetailedService', { ...bill, bill_id: text(params, 'bill_id') });
      if (!result) return;
      const lines = result.success ? rowsOf(result.data) : [];
      if (lines.length) draw('.lines', 'line', lines, lineFields);
      else offerRetry($('.lines'), result, page.getOrderSubs);
    },
  });

  // The markup must come first, since the layout and the reads look for its elements.
  $(document.body).prepend(markup);
  VekApiUI.initLayout();
  VekApiUI.onHeaderRefresh(page.refresh);
  page.refresh();
}
