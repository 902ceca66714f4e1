import { $, definePage, html, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, draw, failureBlock, form, latest, onPull, request, rowsOf, save, text } from 'kit';
import { photosAndVideos } from '../../../shared/media';
import { type MediaBoxes, mediaBoxes } from '../../../shared/mediaBoxes';
import { Result } from '../../../shared/planItems';
import { check_type, depot_id, inspectionService, isStore, nothingYet, ownStore, TaskState, user_id } from '../../_task';

/** One attempt of the store to mend the item, with the auditor's verdict. */
type RectifyRecord = ServerRecord;

const { info, item_info, ...params } = device.page.params;
const [report_id, plan_detail_id] = [text(params, 'report_id'), text(params, 'plan_detail_id')];
const verdicts: Record<string, [name: string, look: string]> = {
  0: ['待审核', 'waiting'],
  1: ['通过', 'success'],
  2: ['驳回', 'danger'],
};

/** What the user does here: add an attempt, change the latest one, judge it, or only read. */
type Task = 'add' | 'change' | 'judge' | 'read';

function taskFor(record?: RectifyRecord): Task {
  const state = text(info, 'RESULT');
  if (check_type === '1' && state === TaskState.withAuditor && record) return 'judge';
  if (isStore && state === TaskState.withStore && text(record, 'RESULT') === '0') return 'change';
  return isStore && text(item_info, 'RESULT') === Result.toMend ? 'add' : 'read';
}

let task: Task = 'read';
let latestRecord: RectifyRecord | undefined;
/** The photos and videos in the form. Once the form is drawn, the user's entries stay, even when the records are loaded anew. */
let media: MediaBoxes | undefined;
const requestLatest = latest(request);
let isLoaded = false;

const fields = (record: RectifyRecord) => {
  const of = (name: string) => text(record, name);
  const audit = photosAndVideos(of('CHECK_IMGS'), of('CHECK_VIDEO_URL'));
  const [name, look] = verdicts[of('RESULT')] ?? [];
  const isOpen = record === latestRecord;
  return {
    ...photosAndVideos(of('COMMIT_IMGS'), of('COMMIT_VIDEO_URL')),
    day: dayOf(of('COMMIT_DATE')),
    // What the user is writing stands in the form below, so the record doesn't show it.
    showsContent: !(isOpen && task === 'change'),
    showsAudit: !(isOpen && ['change', 'judge'].includes(task)),
    verdict: name && html`<i class="tag ${look}">${name}</i>`,
    checkPhotos: audit.photos,
    checkVideos: audit.videos,
    checkDay: dayOf(of('CHECK_DATE')),
  };
};

/** How the store mended an item, and what the auditor said to it. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const name = text(item_info, 'ITEM_NAME');
    $('.item-name').text(`整改项：${name}`).toggleClass('dn', !name);
    onPull(page.load);
    void page.load();
  },

  async load() {
    const place = $('.earlier').addClass('loading');
    const query = { depot_id, report_id, plan_detail_id };
    const result = await requestLatest(`${inspectionService}.QueryRectifyHistoryService`, query);
    if (!result) return;
    place.removeClass('loading');
    if (!result.success) {
      // If the user pulls the page down without a network, the page keeps what it shows.
      if (isLoaded) void VekApiUI.showToast(result.msg || '查询数据失败');
      else place.empty().append(failureBlock('nodata failed', result, page.load));
      return;
    }
    isLoaded = true;
    const records = rowsOf(result.data);
    [latestRecord] = records;
    if (!media) {
      task = taskFor(latestRecord);
      if (task !== 'read') page.openForm();
    } else if (task === 'add' && taskFor(latestRecord) === 'change') {
      // Meanwhile the store has saved an attempt. The form may change it if it is the user's own, but not a colleague's.
      if (text(latestRecord, 'COMMIT_USER') === VekApi.getLoginUser().USERNAME) task = 'change';
      else $('.foot-bar').addClass('dn');
    }
    const isAbove = task === 'change' || task === 'judge';
    draw('.latest', 'record', isAbove ? records.slice(0, 1) : [], fields);
    draw('.earlier', 'record', isAbove ? records.slice(1) : records, fields);
    if (!records.length) place.append(nothingYet('暂无整改记录', page.load));
  },

  openForm() {
    const isJudge = task === 'judge';
    const of = (name: string) => (task === 'add' ? '' : text(latestRecord, name));
    const remark = isJudge ? '审核说明' : '整改说明';
    $('.remark-name').text(remark).parent().toggleClass('must', !isJudge);
    form.field('remark').attr('placeholder', `请输入${remark}`);
    form.fill('remark', of(isJudge ? 'REMARK' : 'COMMIT_REMARK'));
    form.fill('result', of('RESULT') === '2' ? '2' : '1');
    media = mediaBoxes('#media', {
      photos: of(isJudge ? 'CHECK_IMGS' : 'COMMIT_IMGS'),
      videos: of(isJudge ? 'CHECK_VIDEO_URL' : 'COMMIT_VIDEO_URL'),
      needsPhoto: !isJudge,
    });
    $('.for-auditor').toggleClass('dn', !isJudge);
    $('form').removeClass('dn');
  },

  clearRemark() {
    form.fill('remark', '');
    VekApiUI.focusInput(form.field('remark'));
  },

  async saveRecord() {
    if (form.isMissing({ remark: '请输入整改说明' }) || media!.isMissing()) return;
    const sent = await media!.upload();
    if (!sent) return;
    const re_report_id = task === 'add' ? '' : text(latestRecord, 'RE_REPORT_ID');
    const item = { re_report_id, user_id, report_id, plan_detail_id };
    const [name, own] =
      task === 'judge'
        ? [
            'SaveCheckRectifyItemService',
            {
              depot_id,
              remark: form.value('remark'),
              result: form.value('result'),
              check_imgs: sent.photos,
              check_video_url: sent.videos,
            },
          ]
        : [
            'SaveCommitRectifyItemService',
            {
              depot_id: ownStore,
              commit_remark: form.value('remark'),
              commit_imgs: sent.photos,
              commit_video_url: sent.videos,
            },
          ];
    await save({
      service: `${inspectionService}.${name}`,
      params: { ...item, ...own },
      done: '保存成功',
      close: true,
      repeatable: task !== 'add',
    });
  },
});
