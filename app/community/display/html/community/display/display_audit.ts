/*
 * Asks the server for the submissions of an item and draws a card for each, with the store's
 * pictures and the reviewers' answers. The list gets its rows through `getDisplayItemAuditLog` and
 * then calls `drawEntries`, which adds pictures and answers to the finished cards. The pictures
 * are loaded last, when all tiles are in place.
 */
import { $, createRows, Dates, definePage, loadImageUrl, type RequestResult, type ServerRecord, Vek, VekApiUI } from 'core';
import { list, type Loaded, number, request, rowsOf, text } from 'kit';
import { type DisplayMedia, mediaTile } from '../../../_media';
import { displayService } from '../../../_report';

/** One submission of the store, with the reviewers' answers. */
type DisplayAuditCycle = ServerRecord;
type DisplayReviewEntry = ServerRecord;

const { params } = device.page;

const grid = (media: unknown, label?: string): JQuery =>
  $('<div class="photoes col4">').append(rowsOf(media).map((one: DisplayMedia) => mediaTile(one, label)[0]!));

const entryFields = (entry: DisplayReviewEntry) => {
  const kind = number(entry, 'REVIEW_TYPE') ? '审批' : '审核';
  const date = Dates.getDate(text(entry, 'CREATE_DATE'));
  return {
    kind,
    // Makes the label as long as the other labels, which have four characters.
    person: [...kind].map((sign) => `${sign}\u00a0\u00a0`).join(''),
    date: date ? Dates.format(date, 'yyyy-MM-dd HH:mm') : '',
  };
};

/** The history of one item of a report, from one submission to the next. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const index = text(params, 'item_index');
    $('.item-name').removeClass('dn').children('b').text(text(params, 'item_name'));
    // The index counts from 0, so "0" is shown as 1; without an index the badge stays empty.
    $('.item-name > .badge').text(index && Number(index) + 1);
    list({
      service: page.getDisplayItemAuditLog,
      query: { reportId: text(params, 'report_id'), itemId: text(params, 'item_id') },
      fields: (cycle) => ({ date: text(Vek.getVal(cycle, 'review', '1'), 'COMMIT_DATE') }),
      loaded: page.drawEntries,
    });
  },

  async getDisplayItemAuditLog(query: ServerRecord): Promise<RequestResult> {
    const result = await request(displayService('checkingRecordItemSub'), query);
    // A reply without rows is turned into a failure, so that the user gets a message instead of an
    // empty page.
    const hasEntries = result.success && rowsOf(result.data).length > 0;
    return hasEntries ? result : { ...result, success: false, msg: '获取审核记录失败，点击重新获取' };
  },

  drawEntries({ rows }: Loaded<DisplayAuditCycle>) {
    $('.list .card').each((at, card) => {
      // Cards and rows are matched by their position, so both must keep the same order.
      const cycle = rows[at]!;
      $(card)
        .find('.submitted')
        .append(grid(Vek.getVal(cycle, 'reportImgMap', '1'), '效果'));
      // Puts the audit before the approval. This must happen before the drawing, as the pictures
      // below are matched to `entries` by position.
      const entries = rowsOf(Vek.getVal(cycle, 'msgList', '1')).sort(
        (a, b) => number(a, 'REVIEW_TYPE') - number(b, 'REVIEW_TYPE'),
      );
      const drawn = createRows($('#review').html(), entries, entryFields);
      drawn.forEach((element, place) => $(element).append(grid(Vek.getVal(entries[place], 'reviewImgMap', '1'))));
      $(card).find('.reviews').append(drawn);
    });
    loadImageUrl($('.list'));
  },
});
