import { $, Dates, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import {
  dayOf,
  failureBlock,
  form,
  latest,
  type List,
  mayLeave,
  mediaField,
  type MediaField,
  oneAtATime,
  onNewDay,
  recordOf,
  request,
  rowsOf,
  save,
  text,
  today,
} from 'kit';
import { handedIn, showReports } from '../../_reports';

const path = 'keloBrelService.service.clerkreport';
const contents = 'QueryClerkReportContentService';
const { USERID: user_id = '', DEPARTID: depot_id } = VekApi.getLoginUser();

const ofToday = '1';
/** The days for which the server offers a report, by their `date_type`: today and yesterday. */
const dates = (): Record<string, string> => ({ [ofToday]: today(), 2: dayOf(Dates.addDays(new Date(), -1)) });
/** The `date_type` of a day. Undefined for older days, when the page has been open for two nights. */
const typeOf = (date: string) => Object.keys(dates()).find((type) => dates()[type] === date);

/** The report in the editor. Id and date change together, so that a text is never saved under another day. */
let report: { id: string; date: string } | undefined;
let photos: MediaField;
/** The text and photos as last loaded or saved, to find out whether there are unsaved changes. */
let kept = '';
let reports: List<ServerRecord>;

const readReport = latest(request);

const content = () => String(form.field('content').val());
const photoPaths = () => photos.stored().map((photo) => photo.path);
const shown = () => JSON.stringify([content(), photoPaths()]);
/** A photo that is still uploading counts as a change, too. */
const isChanged = () => shown() !== kept || photos.count() > photos.stored().length;

function markDay(): void {
  const type = typeOf(report!.date);
  for (const chip of $('.editor .vek-op')) chip.classList.toggle('checked', chip.getAttribute('val') === type);
}

function show(date: string, found: ServerRecord): void {
  report = { id: text(found, 'report_id'), date };
  $('.form-label.date').text(`日期: ${date}`);
  markDay();
  const words = text(found, 'content');
  form.field('content').val(words).attr('rows', words.split('\n').length);
  const media = rowsOf(found.list).map((photo) => ({ path: text(photo, 'report_img') }));
  let count = media.length;
  photos = mediaField('.editor .photoes', {
    kind: 'vip',
    capture: { quality: 50 },
    limit: Infinity,
    uploadsAtOnce: true,
    media,
    changed(now) {
      if (now < count) void VekApiUI.showToast('删除成功');
      count = now;
    },
  });
  kept = shown();
  $('.trouble').empty();
  $('.editor').removeClass('dn');
}

/** Loads the report of a day. With another `service` the server writes the report anew. Answers whether it was loaded. */
async function load(type: string, service = contents, isQuiet = false): Promise<boolean> {
  const date = dates()[type]!;
  VekApiUI.loader.show();
  const result = await readReport(`${path}.${service}`, { user_id, depot_id, date_type: type });
  if (!result) return false;
  const found = result.success && recordOf(result.data);
  if (found) show(date, found);
  else if (!report)
    $('.trouble').html(failureBlock('nodata failed', { msg: result.msg || '获取数据失败' }, () => load(type))[0]!);
  else if (!isQuiet) void VekApiUI.showToast(result.msg || '获取数据失败');
  return Boolean(found);
}

/** Replaces the text of the shown day by a new one from the server. */
async function renew(isQuiet?: boolean): Promise<boolean> {
  const type = typeOf(report!.date);
  return type ? load(type, 'QueryClerkReportRefreshContentService', isQuiet) : load(ofToday, contents, isQuiet);
}

const send = (type: 0 | 1, options: Omit<Parameters<typeof save>[0], 'service' | 'params'>) =>
  save({
    service: `${path}.SaveClerkReportService`,
    params: {
      user_id,
      depot_id,
      content: content(),
      type,
      report_id: report!.id,
      photo_str: photoPaths()
        .map((photo) => `${photo},`)
        .join(''),
      report_date: report!.date,
    },
    repeatable: true,
    ...options,
  });

/** Lets a clerk write her report of today or yesterday, and look up the reports that she has submitted. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    reports = showReports({ at: '.reports', service: (asked) => request(handedIn, { ...asked, user_id }) });
    $('.tabs').createVekTab({
      borderBottom: true,
      tabs: [
        { name: '店员日报', attr: { type: 0 } },
        { name: '日报查询', attr: { type: 1 } },
      ],
      onTabClick: (tab) => void (tab.getAttribute('type') === '1' && reports.reload()),
    });
    void load(ofToday);
    // Unsaved text stays with its day.
    onNewDay(() => report && (isChanged() ? markDay() : void load(ofToday)));
  },

  onKeyBackCall: () => mayLeave(Boolean(report) && isChanged()),

  async onDateItemClick(_record: unknown, chip: HTMLElement) {
    if (isChanged() && !(await VekApiUI.confirmPop({ msg: '未保存的内容将会丢失，是否继续？' }))) return;
    await load(chip.getAttribute('val')!);
  },

  async refreshRepotDataer() {
    const msg = '刷新将清空已编辑或保存的数据和图片,是否确定刷新?';
    if ((await VekApiUI.confirmPop({ msg })) && (await renew())) void VekApiUI.showToast('刷新成功');
  },

  onSave: oneAtATime(async () => {
    if (!(await photos.settled())) return;
    const sent = shown();
    if (await send(0, { done: '保存成功', failed: '保存失败' })) kept = sent;
  }),

  onCommit: oneAtATime(async () => {
    if (!(await photos.settled())) return;
    const isDone = await send(1, {
      confirm: { msg: '确定要提交吗?' },
      done: '提交成功',
      failed: '提交失败',
    });
    if (!isDone) return;
    kept = shown();
    // Quiet, because an error message here would look as if the report had not been submitted.
    void renew(true);
    $('.vektab[type="1"]').trigger('click');
    window.scrollTo(0, 0);
  }),

  onShareOpClick1: () => VekApiUI.copyText(`日期: ${report!.date}\r\n${content()}`),
});
