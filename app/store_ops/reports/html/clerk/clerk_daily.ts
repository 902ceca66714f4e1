import { $, Dates, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import {
  dayOf,
  failureBlock,
  form,
  type List,
  mediaField,
  type MediaField,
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
const { USERID: user_id = '', DEPARTID: depot_id } = VekApi.getLoginUser();

const yesterday = '2';
const dateOf = (type: string) => (type === yesterday ? dayOf(Dates.addDays(new Date(), -1)) : today());

/** The report that the editor holds. It changes as a whole: a text is never saved under another day. */
let report: { id: string; date: string; type: string } | undefined;
let photos: MediaField;
/** Text and photos as the server has them. */
let kept = '';
/** A reply that a later request has overtaken is dropped. */
let latest = 0;
let reports: List<ServerRecord>;

const content = () => String(form.field('content').val());
const photoPaths = () => photos.stored().map((photo) => photo.path);
const shown = () => JSON.stringify([content(), photoPaths()]);

function show(type: string, date: string, found: ServerRecord): void {
  report = { id: text(found, 'report_id'), date, type };
  $('.form-label.date').text(`日期: ${date}`);
  for (const chip of $('.editor .vek-op')) chip.classList.toggle('checked', chip.getAttribute('val') === type);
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

/** The report of a day, or one that the server writes anew. Answers whether it is there. */
async function load(type: string, service = 'QueryClerkReportContentService'): Promise<boolean> {
  const own = ++latest;
  const date = dateOf(type);
  VekApiUI.loader.show();
  const result = await request(`${path}.${service}`, { user_id, depot_id, date_type: type });
  if (own !== latest) return false;
  const found = result.success && recordOf(result.data);
  if (found) show(type, date, found);
  else if (report) void VekApiUI.showToast(result.msg || '获取数据失败');
  else $('.trouble').html(failureBlock('nodata failed', { msg: result.msg || '获取数据失败' }, () => load(type))[0]!);
  return Boolean(found);
}

const renew = () => load(report!.type, 'QueryClerkReportRefreshContentService');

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

/** A clerk writes her report of today or yesterday, and looks up those that she has handed in. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    reports = showReports({ at: '.reports', clerk: () => user_id });
    $('.tabs').createVekTab({
      borderBottom: true,
      tabs: [
        { name: '店员日报', attr: { type: 0 } },
        { name: '日报查询', attr: { type: 1 } },
      ],
      onTabClick: (tab) => void (tab.getAttribute('type') === '1' && reports.reload()),
    });
    void load('1');
    // A text that isn't saved yet stays with its day.
    onNewDay(() => report && shown() === kept && load(report.type));
  },

  async onDateItemClick(_record: unknown, chip: HTMLElement) {
    const isLost = shown() !== kept;
    if (isLost && !(await VekApiUI.confirmPop({ msg: '未保存的内容将会丢失，是否继续？' }))) return;
    await load(chip.getAttribute('val')!);
  },

  async refreshRepotDataer() {
    const msg = '刷新将清空已编辑或保存的数据和图片,是否确定刷新?';
    if ((await VekApiUI.confirmPop({ msg })) && (await renew())) void VekApiUI.showToast('刷新成功');
  },

  async onSave() {
    const sent = shown();
    if (await send(0, { done: '保存成功', failed: '保存失败' })) kept = sent;
  },

  async onCommit() {
    const [words, day] = [content(), report!.date];
    const isDone = await send(1, {
      confirm: { msg: '确定要提交吗?' },
      done: '提交成功',
      failed: '提交失败',
      lookUp: {
        service: handedIn,
        params: { pageindex: 1, pagesize: 10, user_id, depot_id, query: '', beg_date: day, end_date: day },
        found: ({ data }) => rowsOf(data).some((one) => dayOf(text(one, 'reportDate')) === day && text(one, 'CONTENT') === words),
      },
    });
    if (!isDone) return;
    kept = shown();
    void renew();
    $('.vektab[type="1"]').trigger('click');
    window.scrollTo(0, 0);
  },

  onShareOpClick1: () => VekApiUI.copyText(`日期: ${report!.date}\r\n${content()}`),
});
