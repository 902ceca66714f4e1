import {
  $,
  definePage,
  getPhotoOrVideo,
  html,
  loadImageUrl,
  type RequestResult,
  type ServerRecord,
  Vek,
  VekApi,
  VekApiUI,
  VekUploader,
} from 'core';
import { record, recordOf, request, rowsOf, save, text, number } from 'kit';
import { detailFields, drawItems, drawTaskFiles, elementOf, itemTaps, type Place } from '../../../_items';
import { addTile, type DisplayMedia, removableTile } from '../../../_media';
import {
  type DisplayPlanItem,
  type DisplayReport,
  displayService,
  type DisplayTaskDetail,
  editRules,
  isPassed,
  itemTag,
  loadDetail,
  type ReportRules,
  resultOf,
  resultTag,
} from '../../../_report';

const { params } = device.page;
const [taskId, taskType] = [text(params, 'task_id'), text(params, 'task_type')];
/** Such a task is only read, and answered with that. */
const isReading = taskType === '1';
const { DEPARTID: storeId = '', USERID: reportUserId } = VekApi.getLoginUser();
const opener = { storeId, isRectifying: text(params, 'recheck_task') === '1' };

let detail: ReturnType<typeof record>;
let report: DisplayReport = {};
let items: DisplayPlanItem[] = [];
/** What the person has typed, by item: it outlives each drawing of the items. */
const remarks = new Map<string, string>();
const remarkOf = (item: DisplayPlanItem): string => remarks.get(text(item, 'itemId')) ?? text(item, 'remark');

/** By the item's `updateState`; any other is complete. */
const uploadNames = ['待上传', '上传中'];
const uploadTag = (state: string) =>
  html`<i class="tag ${state === '2' ? 'success' : ''}" upload="${state}">${uploadNames[Number(state)] ?? '已上传'}</i>`;

/** The store's own report on a display task. */
export const page = definePage({
  ...itemTaps(() => report),

  ready() {
    VekApiUI.initLayout();
    if (isReading) $('.foot-bar > .btn').text('已阅');
    detail = record({
      service: page.getPlanItems,
      query: { taskId, departId: storeId, eftType: 1 },
      row: 'detail',
      fields: (found) => {
        const rules = page.rulesOf(found);
        return {
          ...detailFields(found, (name, code) => `${name}   ${code}`),
          state: rules.showsReviews ? resultTag(String(resultOf(Vek.getVal(found, 'report', '1')))) : '',
          showsSummary: rules.showsSummary,
        };
      },
      loaded: page.drawReport,
    });
    $(document).on('input', '.item-remark > textarea', ({ currentTarget }) => {
      remarks.set($(currentTarget).closest('.display-item').attr('item_id')!, currentTarget.value);
    });
  },

  rulesOf: (found: DisplayTaskDetail): ReportRules =>
    editRules(Vek.getVal(found, 'report', '1'), Vek.getVal(found, 'task', '1'), opener),

  /** A store's first look at a task begins its report. */
  getPlanItems: (query: ServerRecord): Promise<RequestResult> =>
    loadDetail(query, '获取陈列任务数据失败，是否重试', async () => {
      const begun = await request(displayService('savereport'), { taskId, departmentId: storeId, reportUserId });
      return begun.success ? recordOf(begun.data) : undefined;
    }),

  drawReport(found: DisplayTaskDetail) {
    report = Vek.getVal(found, 'report', '1');
    items = rowsOf(Vek.getVal(found, 'itemList', '1'));
    const rules = page.rulesOf(found);
    $('.foot-bar').toggleClass('dn', !rules.canSubmit);
    drawTaskFiles(found);
    if (isReading && !items.length) return;
    drawItems(items, {
      reload: detail.reload,
      view(item) {
        const { canChange, mark } = rules.of(item);
        const marks = { upload: () => uploadTag(text(item, 'updateState')), review: () => itemTag(item, report), none: () => '' };
        return {
          mark: isReading ? '' : marks[mark](),
          canChange: canChange && !isReading,
          showsReviews: rules.showsReviews && !isReading,
          remark: remarkOf(item),
        };
      },
    });
  },

  async onAddBtn({ item, sample }: Place, adder: HTMLElement) {
    const taken = await getPhotoOrVideo({ quality: 100 }, null, text(item, 'uploadType') as 'pic');
    if (!taken) return;
    const [sent] = await VekUploader.upload(taken.path, '14');
    // Nothing is left to be saved, whatever the answer.
    if (!sent) {
      const question = { msg: '有图片或视频上传失败，是否继续保存？', showHead: true, sureText: '继续保存' };
      return void VekApiUI.confirmPop(question);
    }
    const saved = await save({
      service: displayService('savereporteft'),
      params: {
        reportId: text(report, 'reportId'),
        itemId: text(item, 'itemId'),
        imgId: text(sample, 'imgId') || '-1',
        type: taken.mediaType === 'video' ? '1' : '0',
        url: sent.fileUrl,
        reviewSequence: text(report, 'reviewSequence'),
      },
      done: '上传成功',
    });
    if (!saved) return;
    const tile = removableTile(recordOf(saved.data) as DisplayMedia, '效果');
    addTile($(adder).parent(), tile, 9);
    loadImageUrl(tile);
    page.showUploads(item);
  },

  /** Counts the places of an item that hold something. */
  showUploads(item: DisplayPlanItem) {
    const places = elementOf(item).find('.effects');
    const isComplete = places.toArray().every((place) => place.querySelector('.photo'));
    elementOf(item)
      .find('.item-mark')
      .html(uploadTag(isComplete ? '2' : '1'));
    item.updateState = isComplete ? '2' : '1';
  },

  async onDel(medium: DisplayMedia, cross: HTMLElement) {
    const deleted = await save({
      service: displayService('deletereporteft'),
      params: { effectId: text(medium, 'effectId') },
      failed: '删除失败',
      repeatable: true,
    });
    if (!deleted) return;
    if (number(deleted.data, 'count') <= 0) return void VekApiUI.showToast(deleted.msg || '删除失败');
    void VekApiUI.showToast('删除成功');
    $(cross).closest('.photo').remove();
    await detail.reload();
  },

  async createReport() {
    const isComplete = (item: DisplayPlanItem) => isPassed(item) || !['0', '1'].includes(text(item, 'updateState'));
    if (!isReading && !items.every(isComplete)) return void VekApiUI.showToast('请配置完所有陈列项');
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
});
