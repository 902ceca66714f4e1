// A display task with its items, as the store and its reviewers see them. Pages import `_items.css`.
import { $, createRows, html, type Markup, onSlideIcoClick, loadImageUrl, type ServerRecord, VekApiUI } from 'core';
import { number, richText, rowsOf, text } from 'kit';
import { drawAttachments } from '../../learning/shared/attachments';
import templates from './_items.html';
import { isPhoto, isVideo, mediaTile, recount, removableTile } from './_media';
import { type DisplayPlanItem, type DisplayReport, type DisplayTaskDetail, partOf } from './_report';

$(document.body).append(templates);

/** An example of what the store has to photograph for an item. */
export type DisplaySample = ServerRecord;

/** A place for photos and videos: one for each sample, or a single one for an item without samples. */
export interface Place {
  item: DisplayPlanItem;
  sample?: DisplaySample;
}

/** The fields for the template `detail`. */
export function detailFields(detail: DisplayTaskDetail, storeLine: (name: string, code: string) => string): ServerRecord {
  const [task, report] = [partOf(detail, 'task'), partOf(detail, 'report')];
  return {
    taskTitle: text(task, 'taskTitle'),
    taskDes: text(task, 'taskDes'),
    store: storeLine(text(report, 'departmentName'), text(report, 'departmentUserId')),
    person: [text(report, 'userName'), text(report, 'userMobile')].join('    ').trim(),
    reportDate: text(report, 'reportDate'),
    rejectNum: number(report, 'rejectNum'),
  };
}

/** Draws the files of the task, with their number in the heading. */
export function drawTaskFiles(detail: DisplayTaskDetail): void {
  const files = rowsOf(partOf(detail, 'attchList'));
  $('.files-title').text(`附件列表(${number(detail, 'attchCount')})个`);
  $('.files').toggleClass('dn', !files.length);
  drawAttachments(
    '.files > .list',
    files.map((file) => ({ address: text(file, 'attachUrl') })),
  );
}

interface ItemView {
  mark: Markup | string;
  /** Whether photos and videos may be added and deleted. */
  canChange: boolean;
  showsReviews: boolean;
  /** The store's remark. */
  remark: string;
  /** A remark that the user has typed but can't hand in any more. */
  unsent?: string;
}

interface ItemsOptions {
  view: (item: DisplayPlanItem) => ItemView;
  /** Loads the task again when it has no items. */
  reload: () => unknown;
}

/** Ids of the items that the user has unfolded: they stay open when the items are drawn anew. */
const open = new Set<string>();

function drawPlace({ item, sample }: Place, canChange: boolean): JQuery {
  const effectTile = canChange ? removableTile : mediaTile;
  const media = rowsOf(partOf(sample ?? item, 'reportEftImg')).filter((one) => isPhoto(one) || isVideo(one));
  const hint = { video: '视频', all: '图片/视频', 0: '图片/视频', 1: '图片/视频' }[text(item, 'uploadType')] ?? '图片';
  const adder = html`<div class="photo-add" tap="onAddBtn" role="button" aria-label="添加" hint="${hint}"></div>`;
  const effects = $('<div class="photoes effects">')
    .addClass(sample ? 'col2' : 'col3')
    .append(media.map((one) => effectTile(one, '效果')[0]!));
  if (canChange) effects.append(adder);
  recount(effects, 9);
  const place = $('<div class="item-place">').data('record', { item, sample }).append(effects);
  if (!sample) return place;
  if (isPhoto(sample) || isVideo(sample)) return place.prepend($('<div class="photoes col1">').append(mediaTile(sample, '示意')));
  return place.prepend($('<div class="sample-text">').html(richText(text(sample, 'content'))));
}

/** Draws the items of a task, folded except for those that the user has opened. An item's pictures load when it is unfolded. */
export function drawItems(items: DisplayPlanItem[], { view, reload }: ItemsOptions): void {
  const place = $('.items').removeClass('loading').empty();
  const views = items.map(view);
  const fields = (item: DisplayPlanItem, index: number) => {
    const { mark, canChange, showsReviews, remark, unsent = '' } = views[index]!;
    return {
      position: index + 1,
      mark,
      showsReviews,
      rejections: number(item, 'rejectNum'),
      canWrite: canChange,
      written: canChange ? '' : remark,
      unsent,
    };
  };
  createRows($('#display-item').html(), items, fields).forEach((element, index) => {
    const item = items[index]!;
    const samples = rowsOf(partOf(item, 'taskItemImg'));
    const places: Place[] = samples.length ? samples.map((sample) => ({ item, sample })) : [{ item }];
    $(element)
      .appendTo(place)
      .find('.item-places')
      .append(places.map((one) => drawPlace(one, views[index]!.canChange)[0]!));
    $(element).find('.item-remark > textarea').val(views[index]!.remark);
    if (!open.has(text(item, 'itemId'))) return;
    $(element).find('.slide-ico').addClass('dw').end().find('.vek-slide-con').show();
    loadImageUrl($(element));
  });
  if (!items.length)
    $('<div class="nodata">')
      .text('暂无数据，点击重新获取')
      .on('click', () => void reload())
      .appendTo(place);
}

export const elementOf = (item: DisplayPlanItem): JQuery => $(`.display-item[item_id="${CSS.escape(text(item, 'itemId'))}"]`);

/** Draws the items anew, and puts the cursor back into the text field in which the user was writing. */
export function keepWriting(drawAnew: () => void): void {
  const field = $<HTMLTextAreaElement>('.display-item textarea:focus');
  const itemId = field.closest('.display-item').attr('item_id');
  const { selectionStart = 0, selectionEnd = 0 } = field[0] ?? {};
  // Some phones send a focusout event when the field is replaced, which would save the text too early.
  field[0]?.addEventListener('focusout', (event) => event.stopPropagation());
  drawAnew();
  if (itemId === undefined) return;
  const [same] = elementOf({ itemId }).find('textarea');
  same?.focus({ preventScroll: true });
  same?.setSelectionRange(selectionStart, selectionEnd);
}

/** The functions for the taps in every item. */
export const itemTaps = (reportOf: () => DisplayReport) => ({
  toggleItem(item: DisplayPlanItem, head: HTMLElement) {
    const section = $(head).closest('.display-item');
    const isOpening = !section.find('.slide-ico').hasClass('dw');
    if (isOpening) loadImageUrl(section);
    open[isOpening ? 'add' : 'delete'](text(item, 'itemId'));
    return onSlideIcoClick(head);
  },

  toReviewLog(item: DisplayPlanItem, row: HTMLElement) {
    VekApiUI.openWindow('base', 'display_audit', {
      title: '审核记录',
      content: 'html/community/display/display_audit',
      item_id: text(item, 'itemId'),
      item_name: text(item, 'itemName'),
      item_index: $(row).closest('.display-item').index(),
      report_id: text(reportOf(), 'reportId'),
    });
  },
});
