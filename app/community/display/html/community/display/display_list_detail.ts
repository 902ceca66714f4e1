import {
  $,
  createRows,
  definePage,
  getPhotoOrVideo,
  loadImageUrl,
  type RequestResult,
  type ServerRecord,
  Vek,
  VekApi,
  VekApiUI,
  VekUploader,
} from 'core';
import { record, recordOf, request, rowsOf, save, text } from 'kit';
import { detailFields, drawItems, drawTaskFiles, elementOf, itemTaps } from '../../../_items';
import { addTile, type DisplayMedia, mediaTile, recount, removableTile } from '../../../_media';
import {
  type DisplayPlanItem,
  type DisplayReport,
  displayService,
  type DisplayTaskDetail,
  itemTag,
  loadDetail,
  Result,
  resultOf,
  resultTag,
} from '../../../_report';

/** What the reviewer has said to an item so far. */
type DisplayItemReview = ServerRecord;

const { params } = device.page;
const taskId = text(params, 'task_id');
/** "0" the regional auditor, "1" head office. */
const reviewType = text(params, 'reviewType');
const isAuditor = reviewType === '0';
/** How many photos and videos a reviewer may add to an item. */
const limit = 3;

let detail: ReturnType<typeof record>;
let report: DisplayReport = {};
/** Remarks that the server doesn't have yet, by item. */
const unsaved = new Map<string, string>();
let saving: Promise<unknown> = Promise.resolve();

/** What every review call names. */
const round = () => ({ reportId: text(report, 'reportId'), reviewSequence: text(report, 'reviewSequence'), reviewType });

/** The report waits for just this reviewer. */
const isReviewing = (): boolean => resultOf(report) === (isAuditor ? Result.toAudit : Result.toApprove);

/** An approved item is final, and what has passed the audit is no longer the auditor's business. */
const canJudge = (item: DisplayPlanItem): boolean =>
  isReviewing() && resultOf(item) !== Result.approved && !(isAuditor && resultOf(item) === Result.toApprove);

/** A store's report, judged item by item and then as a whole. */
export const page = definePage({
  ...itemTaps(() => report),

  ready() {
    VekApiUI.initLayout();
    detail = record({
      service: page.loadReport,
      query: {
        taskId,
        report_id: text(params, 'report_id'),
        departId: text(params, 'department_id') || (VekApi.getLoginUser().DEPARTID ?? ''),
        eftType: 0,
      },
      row: 'detail',
      fields: (found) => ({
        ...detailFields(found, (name, code) => name && `${name}（${code}）`),
        state: resultTag(String(resultOf(Vek.getVal(found, 'report', '1')))),
        showsSummary: true,
      }),
      loaded: page.drawReport,
    });
    const itemOf = (field: HTMLElement) => $(field).closest('.display-item').attr('item_id')!;
    $(document)
      .on('input', '.review > textarea', ({ currentTarget }) => unsaved.set(itemOf(currentTarget), currentTarget.value))
      .on('focusout', '.review > textarea', ({ currentTarget }) => {
        unsaved.set(itemOf(currentTarget), currentTarget.value);
        void page.saveRemarks();
      });
  },

  loadReport: (query: ServerRecord): Promise<RequestResult> => loadDetail(query, '查询陈列任务信息失败，是否重试'),

  drawReport(found: DisplayTaskDetail) {
    report = Vek.getVal(found, 'report', '1');
    $('.foot-bar').toggleClass('dn', !isReviewing());
    drawTaskFiles(found);
    const items = rowsOf(Vek.getVal(found, 'itemList', '1'));
    drawItems(items, {
      reload: detail.reload,
      view: (item) => ({ mark: itemTag(item, report), canChange: false, showsReviews: true, remark: text(item, 'remark') }),
    });
    const reviews = rowsOf(Vek.getVal(found, 'reviewItemSub', '1'));
    for (const item of items.filter(canJudge))
      page.drawReview(
        item,
        reviews.find((one) => text(one, 'itemId') === text(item, 'itemId')),
      );
  },

  drawReview(item: DisplayPlanItem, review: DisplayItemReview = {}) {
    const [element] = createRows($('#review').html(), [item]);
    const place = elementOf(item).find('.item-review').empty().append(element!);
    place.find(`.vek-op[val="${CSS.escape(text(review, 'result'))}"]`).addClass('checked');
    place.find('textarea').val(unsaved.get(text(item, 'itemId')) ?? text(review, 'remark'));
    for (const medium of rowsOf(Vek.getVal(review, 'reviewItemEftImg', '1')))
      addTile(place.find('.photoes'), removableTile(medium), limit);
    if (place.is(':visible')) loadImageUrl(place);
  },

  Pass: (item: DisplayPlanItem, control: HTMLElement) => page.judge(item, control, '0'),
  Dispass: (item: DisplayPlanItem, control: HTMLElement) => page.judge(item, control, '1'),

  async judge(item: DisplayPlanItem, control: HTMLElement, result: '0' | '1') {
    const judged = await save({
      service: displayService('checkingTaskItemSub'),
      params: { ...round(), result, taskId, itemId: text(item, 'itemId') },
      failed: (reason) => (reason ? `操作失败：${reason}` : '操作失败'),
      repeatable: true,
    });
    if (!judged) return;
    // The other one comes back when the report is opened again.
    $(control).addClass('checked').removeClass('dn').siblings().removeClass('checked').addClass('dn');
  },

  /** Sends what the server lacks, in turn, and answers whether it has all. */
  async saveRemarks(): Promise<boolean> {
    const send = async () => {
      for (const [itemId, remark] of unsaved) {
        const saved = await request(displayService('checkingTaskItemSubComment'), { ...round(), itemId, remark });
        const isCurrent = unsaved.get(itemId) === remark;
        if (saved.success && isCurrent) unsaved.delete(itemId);
        $(`.display-item[item_id="${CSS.escape(itemId)}"] .review > textarea`).toggleClass('failed', !saved.success);
        if (!saved.success) void VekApiUI.showToast(saved.msg || '评语保存失败');
      }
    };
    saving = saving.then(send);
    await saving;
    return !unsaved.size;
  },

  async onAddBtn(item: DisplayPlanItem, adder: HTMLElement) {
    const taken = await getPhotoOrVideo({ quality: 100 }, null, 'all');
    if (!taken) return;
    const type = taken.mediaType === 'video' ? '1' : '0';
    const place = $(adder).parent();
    const tile = mediaTile({ type, url: taken.path }).addClass('loading');
    addTile(place, tile, limit);
    loadImageUrl(tile);
    const [sent] = await VekUploader.upload(taken.path, '14');
    // What the server doesn't have must not look as if it had.
    const fail = () => {
      tile.removeClass('loading').addClass('failed').attr({ tap: 'removeFailed', 'aria-label': '上传失败' });
      // As with a field that somebody has filled, the report isn't drawn over it.
      tile[0]!.dispatchEvent(new Event('change', { bubbles: true }));
    };
    if (!sent) fail();
    const question = { msg: '有图片或视频上传失败，是否继续保存？', showHead: true, sureText: '继续保存' };
    const goesOn = !place.children('.failed').length || (await VekApiUI.confirmPop(question));
    if (!sent) return;
    const saved =
      goesOn &&
      (await save({
        service: displayService('checkingTaskItemSubImgOrVideo'),
        params: { ...round(), itemId: text(item, 'itemId'), type, url: sent.fileUrl, content_type: 'application/json' },
        done: '上传成功',
      }));
    if (!saved) return fail();
    const medium: DisplayMedia = recordOf(Vek.getVal(saved.data, 'addEftImg', '1')) ?? {};
    const stored = removableTile(medium);
    tile.replaceWith(stored);
    loadImageUrl(stored);
  },

  removeFailed(_: unknown, tile: HTMLElement) {
    const place = $(tile).parent();
    tile.remove();
    recount(place, limit);
  },

  async onDel(medium: DisplayMedia, cross: HTMLElement) {
    const deleted = await save({
      service: displayService('deleteDisplayTaskReviewImgOrVideoByEffectId'),
      params: { effectId: text(medium, 'effectId') },
      done: '删除成功',
      failed: '删除失败',
      repeatable: true,
    });
    if (deleted) page.removeFailed(medium, $(cross).closest('.photo')[0]!);
  },

  onPass: () => page.decide('0', '确定要通过吗？'),
  onReject: () => page.decide('1', '确定要驳回吗？'),

  async decide(resultState: '0' | '1', confirm: string) {
    // Once the report is decided no remark is taken any more.
    if (!(await page.saveRemarks())) return;
    await save({
      service: displayService('checkingTaskReport'),
      params: { ...round(), resultState, content_type: 'application/json' },
      confirm,
      failed(reason) {
        void device.dialogs.alert({ text: reason || '操作失败' });
        return '';
      },
      close: true,
    });
  },

  /** The window stays while a remark is on its way, and closes without one only when the person says so. */
  async onKeyBackCall(): Promise<boolean> {
    const field = $('.review > textarea:focus');
    if (field.length) field.trigger('blur');
    return (await page.saveRemarks()) || Boolean(await VekApiUI.confirmPop('评语未能保存，确定要返回吗？'));
  },
});
