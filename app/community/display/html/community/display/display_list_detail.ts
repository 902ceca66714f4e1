/*
 * Lets a reviewer judge a store's display report item by item and then decide on the whole.
 * `detail` loads the report and hands each reply to `drawReport`, which replaces the shared
 * `report`; the request parameters and the right to judge are read from that variable at the
 * moment of use, so they follow the report drawn last. Judgements, remarks and photos go to the
 * server one by one, and remarks still unsaved are sent before the report is decided or the window
 * closes.
 */
import { $, createRows, definePage, loadImageUrl, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { because, covered, record, recordOf, request, rowsOf, save, text, whileAlive } from 'kit';
import { detailFields, drawItems, drawTaskFiles, elementOf, itemTaps, keepWriting } from '../../../_items';
import { mayLeaveUploads } from '../../../_media';
import { keepRemarks } from '../../../_remarks';
import {
  type DisplayPlanItem,
  type DisplayReport,
  displayService,
  type DisplayTaskDetail,
  itemTag,
  loadDetail,
  partOf,
  Result,
  resultOf,
  resultTag,
  undisturbed,
} from '../../../_report';
import { reviewPhotos } from '../../../_reviewPhotos';

/** The reviewer's judgement, remark and photos on an item so far. */
type DisplayItemReview = ServerRecord;

const { params } = device.page;
const taskId = text(params, 'task_id');
/** "0" for the regional auditor, "1" for head office. */
const reviewType = text(params, 'reviewType');
/**
 * Any value other than "0" is treated as head office.
 */
const isAuditor = reviewType === '0';
const query = {
  taskId,
  report_id: text(params, 'report_id'),
  departId: text(params, 'department_id') || (VekApi.getLoginUser().DEPARTID ?? ''),
  eftType: 0,
};

/**
 * Assigned in `ready`. The helpers below reach it through arrow functions, because it does not
 * exist yet when they are built.
 */
let detail: ReturnType<typeof record>;
let report: DisplayReport = {};

/** The parameters that every review request has in common. */
const round = () => ({ reportId: text(report, 'reportId'), reviewSequence: text(report, 'reviewSequence'), reviewType });

/** Whether the report waits for this reviewer. */
const isReviewing = (): boolean => resultOf(report) === (isAuditor ? Result.toAudit : Result.toApprove);

/** Whether the reviewer may judge an item. An approved item is final, and after the audit only head office decides. */
const canJudge = (item: DisplayPlanItem): boolean =>
  isReviewing() && resultOf(item) !== Result.approved && !(isAuditor && resultOf(item) === Result.toApprove);

/**
 * Only `itemId` of the second argument is used, so a bare `{ itemId }` will do. An item without a
 * review gives undefined.
 */
const reviewIn = (found: DisplayTaskDetail, item: DisplayPlanItem): DisplayItemReview | undefined =>
  rowsOf(partOf(found, 'reviewItemSub')).find((one) => text(one, 'itemId') === text(item, 'itemId'));

const remarks = keepRemarks({
  read: () => request(displayService('querysub'), query),
  remarkIn: ({ data }, itemId) => text(reviewIn(recordOf(data) ?? {}, { itemId }) ?? {}, 'remark'),
  send: (itemId, remark) =>
    save({
      service: displayService('checkingTaskItemSubComment'),
      params: { ...round(), itemId, remark },
      failed: '评语保存失败',
      repeatable: true,
      quiet: true,
    }),
  refresh: () => detail.refresh(),
});

/**
 * Unlike a remark, a photo is not marked as repeatable, since a second request could record it
 * twice. The look-up names the query whose reply is to be searched for the new `url` instead.
 */
const photos = reviewPhotos({
  send: ({ itemId, type }, url) =>
    save({
      service: displayService('checkingTaskItemSubImgOrVideo'),
      params: { ...round(), itemId, type, url, content_type: 'application/json' },
      done: '上传成功',
      lookUp: { service: displayService('querysub'), params: query, proof: url },
    }),
  refresh: () => detail.refresh(),
});

/** A store's report. The reviewer judges each item, and then the whole report. */
export const page = definePage({
  ...itemTaps(() => report),
  ...photos.taps,

  ready() {
    VekApiUI.initLayout();
    detail = record({
      service: page.loadReport,
      query,
      row: 'detail',
      keepsEntries: true,
      // An empty name stays empty, so that the code never stands alone in brackets.
      fields: (found) => ({
        ...detailFields(found, (name, code) => name && `${name}（${code}）`),
        state: resultTag(String(resultOf(partOf(found, 'report')))),
        showsSummary: true,
      }),
      loaded: (found) => keepWriting(() => page.drawReport(found)),
    });
    // The handlers sit on the document because the text fields are built anew with each drawing.
    // `focusout` is used since `blur` does not bubble up to it.
    $(document)
      .on('input', '.review > textarea', ({ currentTarget }) => remarks.write(currentTarget))
      .on('focusout', '.review > textarea', ({ currentTarget }) => {
        remarks.write(currentTarget);
        void page.saveRemarks();
      });
  },

  loadReport: (query: ServerRecord): Promise<RequestResult> => loadDetail(query, '查询陈列任务信息失败，是否重试'),

  drawReport(found: DisplayTaskDetail) {
    // This must run before `report` is replaced. If `rejectNum` goes from "1" to "2", the report
    // has been rejected in between.
    const wasRejected = text(partOf(found, 'report'), 'rejectNum') !== text(report, 'rejectNum');
    report = partOf(found, 'report');
    // Unsaved remarks and photos were about what has been rejected since.
    if (wasRejected) {
      remarks.forget();
      photos.forget();
    }
    $('.foot-bar').toggleClass('dn', !isReviewing());
    drawTaskFiles(found);
    const items = rowsOf(partOf(found, 'itemList'));
    // The items must be drawn first, since `drawReview` looks up the element of its item and fills
    // the review area inside it.
    drawItems(items, {
      reload: detail.reload,
      view: (item) => ({ mark: itemTag(item, report), canChange: false, showsReviews: true, remark: text(item, 'remark') }),
    });
    // An auditor gets no review area on an item that already waits for head office, nor does
    // anyone on an approved one.
    for (const item of items.filter(canJudge)) page.drawReview(item, reviewIn(found, item));
  },

  drawReview(item: DisplayPlanItem, review: DisplayItemReview = {}) {
    const [element] = createRows($('#review').html(), [item]);
    // Emptying the area first lets a second drawing replace the earlier review instead of adding
    // to it.
    const place = elementOf(item).find('.item-review').empty().append(element!);
    place.find(`.vek-op[val="${CSS.escape(text(review, 'result'))}"]`).addClass('checked');
    page.markJudged(item, text(review, 'result'));
    remarks.draw(item, review);
    photos.draw(item, review);
    // Photos in a hidden area are not loaded at this point.
    if (place.is(':visible')) loadImageUrl(place);
  },

  Pass: (item: DisplayPlanItem, control: HTMLElement) => page.judge(item, control, '0'),
  Dispass: (item: DisplayPlanItem, control: HTMLElement) => page.judge(item, control, '1'),

  // Nothing on the screen changes before the save has succeeded, so after a failure the buttons
  // stay as they were.
  async judge(item: DisplayPlanItem, control: HTMLElement, result: '0' | '1') {
    const both = $(control).siblings().addBack();
    const judged = await undisturbed(
      save({
        service: displayService('checkingTaskItemSub'),
        params: { ...round(), result, taskId, itemId: text(item, 'itemId') },
        failed: because('操作失败'),
        repeatable: true,
      }),
    );
    if (!judged) return;
    // The other button comes back when the report is opened again.
    both.removeClass('checked').addClass('dn').filter(control).removeClass('dn').addClass('checked');
    page.markJudged(item, result);
  },

  markJudged: (item: DisplayPlanItem, result: string): void =>
    void elementOf(item).find('.card-head > .badge').attr('result', result),

  saveRemarks: (): Promise<boolean> => undisturbed(remarks.save()),

  onPass: () => page.decide('0', '确定要通过吗？'),
  onReject: () => page.decide('1', '确定要驳回吗？'),

  async decide(resultState: '0' | '1', confirm: string) {
    // The server takes no remarks once the report is decided.
    const isSaved = await covered(page.saveRemarks());
    await save({
      service: displayService('checkingTaskReport'),
      params: { ...round(), resultState, content_type: 'application/json' },
      confirm: isSaved ? confirm : `评语未能保存，${confirm}`,
      // An alert stays until it is dismissed, and an empty reason is replaced by a general text.
      failed(reason) {
        void device.dialogs.alert({ text: reason || '操作失败' });
        return '';
      },
      close: true,
    });
  },

  /** The window waits until the remarks are saved. If saving fails, it closes only when the reviewer confirms. */
  async onKeyBackCall(): Promise<boolean> {
    if (!(await mayLeaveUploads())) return false;
    const field = $('.review > textarea:focus');
    // Leaving the field fires the `focusout` handler above, which takes over the text being typed
    // before the save is awaited.
    if (field.length) field.trigger('blur');
    return (await covered(whileAlive(page.saveRemarks()))) || Boolean(await VekApiUI.confirmPop('评语未能保存，确定要返回吗？'));
  },
});
