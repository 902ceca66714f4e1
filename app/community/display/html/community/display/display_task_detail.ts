/*
 * Lets a store fill in its report on a display task: add and delete photos, write remarks and
 * submit. Each reply passes through `drawReport`, which replaces the shared `shown`, `report` and
 * `items` before it draws, and the other methods read these variables. Photos are stored on the
 * server one at a time, whereas remarks stay in the page until the report is submitted. What may
 * be changed is worked out by `rulesOf` from the reply and from how the page was opened.
 */
import {
  $,
  definePage,
  getPhotoOrVideo,
  html,
  loadImageUrl,
  type RequestResult,
  type ServerRecord,
  VekApi,
  VekApiUI,
} from 'core';
import { covered, record, recordOf, request, rowsOf, save, text, number } from 'kit';
import { detailFields, drawItems, drawTaskFiles, elementOf, itemTaps, keepWriting, type Place } from '../../../_items';
import { addTile, type DisplayMedia, mayLeaveUploads, removableTile, uploadMedium } from '../../../_media';
import {
  type DisplayPlanItem,
  type DisplayReport,
  displayService,
  type DisplayTaskDetail,
  editRules,
  isPassed,
  itemTag,
  loadDetail,
  partOf,
  type ReportRules,
  resultOf,
  resultTag,
  undisturbed,
} from '../../../_report';

const { params } = device.page;
const [taskId, taskType] = [text(params, 'task_id'), text(params, 'task_type')];
/** Whether the store only has to read the task, and confirm that it has. */
const isReading = taskType === '1';
const { DEPARTID: storeId = '', USERID: reportUserId } = VekApi.getLoginUser();
/**
 * The list of rejected reports passes `recheck_task`, and the ordinary task list does not. A
 * rejected report can be changed only when it was opened with it.
 */
const opener = { storeId, isRectifying: text(params, 'recheck_task') === '1' };
const query = { taskId, departId: storeId, eftType: 1 };

let detail: ReturnType<typeof record>;
let shown: DisplayTaskDetail = {};
let report: DisplayReport = {};
let items: DisplayPlanItem[] = [];
/** The remarks that the user has typed, by item id. They are kept here because the items are often drawn anew. */
const remarks = new Map<string, string>();
/**
 * With `??`, a remark that the user has cleared counts as typed, so the stored text does not come
 * back.
 */
const remarkOf = (item: DisplayPlanItem): string => remarks.get(text(item, 'itemId')) ?? text(item, 'remark');

/** The upload states by the item's `updateState`; any other code means complete. */
const uploadNames = ['待上传', '上传中'];
/**
 * For example, "1" gives 上传中 in the waiting style, while "2" finds no name in the list and falls
 * back to 已上传.
 */
const uploadTag = (state: string) =>
  html`<i class="tag ${['0', '1'].includes(state) ? 'waiting' : 'success'}" upload="${state}">${uploadNames[Number(state)] ?? '已上传'}</i>`;

/** The store's own report on a display task. */
export const page = definePage({
  ...itemTaps(() => report),

  ready() {
    VekApiUI.initLayout();
    if (isReading) $('.foot-bar > .btn').text('已阅');
    detail = record({
      service: page.getPlanItems,
      query,
      row: 'detail',
      keepsEntries: true,
      fields: (found) => {
        const rules = page.rulesOf(found);
        return {
          ...detailFields(found, (name, code) => `${name}   ${code}`),
          state: rules.showsReviews ? resultTag(String(resultOf(partOf(found, 'report')))) : '',
          showsSummary: rules.showsSummary,
        };
      },
      loaded: (found) => keepWriting(() => page.drawReport(found)),
    });
    // The item id comes from the card around the field, so the text finds its item again after a
    // redraw.
    $(document).on('input', '.item-remark > textarea', ({ currentTarget }) => {
      remarks.set($(currentTarget).closest('.display-item').attr('item_id')!, currentTarget.value);
    });
  },

  // The rules are worked out on each call and not stored, because a task can end while its page
  // stays open.
  rulesOf: (found: DisplayTaskDetail): ReportRules => editRules(partOf(found, 'report'), partOf(found, 'task'), opener),

  /** When a store opens a task for the first time, this creates its report. */
  getPlanItems: (query: ServerRecord): Promise<RequestResult> =>
    loadDetail(query, '获取陈列任务数据失败，是否重试', async () => {
      const begun = await request(displayService('savereport'), { taskId, departmentId: storeId, reportUserId });
      // A refusal gives undefined instead of a report, and the user is then asked whether to try
      // again.
      return begun.success ? recordOf(begun.data) : undefined;
    }),

  drawReport(found: DisplayTaskDetail) {
    shown = found;
    report = partOf(found, 'report');
    items = rowsOf(partOf(found, 'itemList'));
    const rules = page.rulesOf(found);
    $('.hint').toggleClass('dn', !rules.isMendedElsewhere);
    $('.foot-bar').toggleClass('dn', !rules.canSubmit);
    drawTaskFiles(found);
    // A reading task may consist of files alone, and then there are no items to draw.
    if (isReading && !items.length) return;
    drawItems(items, {
      reload: detail.reload,
      view(item) {
        const { canChange, mark } = rules.of(item);
        // If a colleague submits while 模特暂缺一个 is typed here, the item can no longer change:
        // `remark` shows the stored text and `unsent` carries the typed one, so that it is not
        // lost from sight. If both are equal, `unsent` is empty.
        const [typed, stored] = [remarkOf(item), text(item, 'remark')];
        const marks = { upload: () => uploadTag(text(item, 'updateState')), review: () => itemTag(item, report), none: () => '' };
        return {
          mark: isReading ? '' : marks[mark](),
          canChange: canChange && !isReading,
          showsReviews: rules.showsReviews && !isReading,
          remark: canChange ? typed : stored,
          unsent: canChange || typed === stored ? '' : typed,
        };
      },
    });
  },

  async onAddBtn(place: Place, adder: HTMLElement) {
    if (!page.rulesOf(shown).canSubmit) {
      // The task has ended at midnight, after the page was drawn.
      void VekApiUI.showToast('陈列任务已结束');
      return detail.refresh();
    }
    return undisturbed(page.addMedium(place, adder));
  },

  // The file is uploaded first, and only its `url` is then recorded in the report. Without a file
  // or a `url` the method ends and the report stays untouched.
  async addMedium({ item, sample }: Place, adder: HTMLElement): Promise<void> {
    const taken = await getPhotoOrVideo({ quality: 100 }, null, text(item, 'uploadType') as 'pic');
    if (!taken) return;
    const url = await uploadMedium(taken.path);
    if (!url) return;
    // A place without a sample sends "-1" as its `imgId`. If the answer is lost, the report is
    // queried for the `url`, so that the photo need not be recorded a second time.
    const saved = await save({
      service: displayService('savereporteft'),
      params: {
        reportId: text(report, 'reportId'),
        itemId: text(item, 'itemId'),
        imgId: text(sample, 'imgId') || '-1',
        type: taken.mediaType === 'video' ? '1' : '0',
        url,
        reviewSequence: text(report, 'reviewSequence'),
      },
      done: '上传成功',
      lookUp: { service: displayService('querysub'), params: query, proof: url },
    });
    if (!saved) return;
    const medium = recordOf(saved.data);
    // Without the new record there is nothing to build a tile from, so the whole report is read
    // again.
    if (!medium) return void detail.refresh();
    const tile = removableTile(medium, '效果');
    addTile($(adder).parent(), tile, 9);
    loadImageUrl(tile);
    // This has to follow `addTile`, because the places are checked by the photos they show.
    page.showUploads(item);
  },

  /** Updates the item's upload tag: it is complete when each of its places has a photo or video. */
  showUploads(item: DisplayPlanItem) {
    const places = elementOf(item).find('.effects');
    const isComplete = places.toArray().every((place) => place.querySelector('.photo'));
    elementOf(item)
      .find('.item-mark')
      .html(uploadTag(isComplete ? '2' : '1'));
    // The state is also written to the item, as `findUndone` reads it there and not from the
    // screen.
    item.updateState = isComplete ? '2' : '1';
  },

  async onDel(medium: DisplayMedia, cross: HTMLElement) {
    const deleted = await undisturbed(
      save({
        service: displayService('deletereporteft'),
        params: { effectId: text(medium, 'effectId') },
        failed: '删除失败',
        repeatable: true,
      }),
    );
    if (!deleted) return;
    // The request can succeed without deleting anything, so the count decides whether the tile
    // goes.
    const isGone = number(deleted.data, 'count') > 0;
    void VekApiUI.showToast(isGone ? '删除成功' : deleted.msg || '删除失败');
    if (isGone) $(cross).closest('.photo').remove();
    // If nothing was deleted, a colleague or an earlier try may have deleted the photo already.
    await detail.refresh();
  },

  /** Finds an item that lacks photos. The report is read again first, as colleagues may have added photos on other phones. */
  async findUndone(): Promise<DisplayPlanItem | undefined> {
    const isUndone = (item: DisplayPlanItem) => !isPassed(item) && ['0', '1'].includes(text(item, 'updateState'));
    // If nothing seems to be missing, the report is not read again.
    if (isReading || !items.some(isUndone)) return undefined;
    await covered(detail.refresh());
    // The refresh has put new objects into `items` through `drawReport`, so this second search
    // sees what colleagues have added.
    return items.find(isUndone);
  },

  async createReport() {
    const undone = await page.findUndone();
    if (undone) {
      elementOf(undone)[0]!.scrollIntoView({ block: 'center' });
      return void VekApiUI.showToast('请配置完所有陈列项');
    }
    // Items with an empty remark are left out of the submission.
    const written = items.filter(remarkOf).map((item) => ({ itemId: text(item, 'itemId'), remark: remarkOf(item) }));
    const submitted = await save({
      service: displayService('submitreport'),
      params: {
        reportId: text(report, 'reportId'),
        remarkJson: isReading ? '' : JSON.stringify(written),
        ...(taskType && { taskType }),
      },
      confirm: isReading ? undefined : '确定要提交吗？',
      done: isReading ? '操作成功' : '提交成功',
      failed: '提交失败',
      close: true,
    });
    if (submitted) VekApiUI.sendEvent('refresh');
  },

  onKeyBackCall: mayLeaveUploads,
});
