/*
 * Shows the care of one member in three tabs and lets a clerk contact her, add records and
 * remarks, and link a record to a task. The lists stand in the order of the tabs, so the index of
 * the active tab finds the list to reload. Contact goes through page.reach, which an edition can
 * replace; a record is saved only if it answers with a Care.
 */
import { $, Brel, Dates, definePage, html, isStoreUser, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { because, covered, draw, Header, list, type List, save, text } from 'kit';
import { phoneOf } from '../../../../../_facts';
import { type Care, markInTask, saveCare, tellOfCare } from '../../../../../shared/care';
import { onAddWhRemark, remarkLines } from '../../../../../shared/remarks';
import { callLength, wayIcon, wayName } from '../../../../_ways';

const { vip_info = {} } = device.page.params;
const vip_id = String(device.page.params.vip_id ?? '');
const { DEPARTID: depot_id, USERID } = VekApi.getLoginUser();

/**
 * Two tabs share this service. Comparing with it decides which tabs get chips and which queries
 * carry select_type.
 */
const records = 'MiraBrelService.Vip.QueryVipCareRecordService';
const tabs = [
  { name: '待关怀', row: 'task', service: 'MiraBrelService.Vip.QueryVipCareTaskService' },
  { name: '关怀足迹', row: 'footprint', service: records },
  { name: '关怀记录', row: 'record', service: records },
];
/**
 * Filled by ready in the order of tabs: 0 tasks, 1 footprints, 2 records. reload and chooseVipTask
 * depend on these positions.
 */
const lists: List<ServerRecord>[] = [];

const formatted = (time: string, pattern: string): string => {
  const date = Dates.getDate(time);
  return date ? Dates.format(date, pattern) : '';
};

/**
 * Serves all three kinds of row, so it prepares the fields of each, whichever list the record
 * comes from.
 */
function describe(record: ServerRecord, index: number): ServerRecord {
  const [way, time, length] = [text(record, 'wh_type'), text(record, 'wh_time'), callLength(text(record, 'call_time'))];
  // Both ids are compared as strings. An own record offers a remark while wh_remark is empty, and
  // a link to a task while ref_id is empty.
  const isOwn = isStoreUser() && text(record, 'clerk_id') === String(USERID);
  return {
    task_index: index + 1,
    wh_time: formatted(time, 'yyyy-MM-dd HH:mm:ss'),
    call_time: length,
    wh_type_name: wayName(way),
    icon: wayIcon(way),
    remarkList: remarkLines(Vek.getVal(record, 'remarkList', '1')),
    showAddMark: isOwn && !text(record, 'wh_remark'),
    show_arrow: isOwn && !text(record, 'ref_id'),
    track_wh_date: formatted(time, 'yyyy-MM-dd').slice(2),
    track_wh_times: formatted(time, 'HH:mm'),
    track_call_times: way === '3' ? `通话时长：${length}` : '',
  };
}

/** The care of one member: the tasks that wait, her contacts on a line through time, and the records of them. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    Header.showAdder('添加记录');
    $('.tabs').createVekTab({
      tabs,
      // The row's name gives the id of its list, 'task' becoming #tasks, which createList is given
      // below. The chips share the pane with the list, where the query finds them as siblings.
      onCreateTabContent(pane, { row, service }) {
        if (service === records) draw(pane, 'chips').find('.add').toggleClass('dn', !isStoreUser());
        $(pane).append(html`<div class="list" id="${row}s"></div>`);
      },
      onTabClick: () => page.reload(),
    });
    for (const { row, service } of tabs) lists.push(page.createList(`#${row}s`, row, service));
  },

  createList: (at: string, row: string, service: string) =>
    list({
      at,
      row,
      service,
      pageSize: 15,
      // Reads the checked chip when the query is built, so chooseWay only has to move the class
      // and reload.
      query: ({ page: pageIndex, size: pageSize }) => ({
        vip_id,
        pageIndex,
        pageSize,
        ...(service === records && { select_type: $(at).siblings('.chips').children('.checked').attr('val') }),
      }),
      fields: describe,
    }),

  // Does nothing if no list stands at that index, as before ready has filled lists.
  reload: () => lists[$('.vektab.active').index()]?.reload(),

  chooseWay(_record: unknown, chip: HTMLElement) {
    $(chip).addClass('checked').siblings().removeClass('checked');
    page.reload();
  },

  addRecord: () => void Brel.toAddWhRecord({ vip_id, ...vip_info }, page.reload),
  onRightBtnClick: () => page.addRecord(),

  async addRemark(record: ServerRecord) {
    await onAddWhRemark(record);
  },

  // ------------------------------------------------------------------------------------------------------------ Care

  /** Calls the member, and answers how long that took. Undefined if the clerk didn't reach her. */
  async reach(): Promise<Care | undefined> {
    const phone = phoneOf(vip_info);
    if (!phone) return void VekApiUI.showToast('操作失败,该会员暂无手机号');
    const length = await VekApiUI.openPhone(phone);
    // Only undefined means that she wasn't reached; a length of 0 still gives a Care. Dividing by
    // 1000 turns 59500 into 59.5.
    return length === undefined ? undefined : { wh_type: '3', call_time: VekApi.getFloatValue(length / 1000) };
  },

  async onConcer(task: ServerRecord) {
    const care = await page.reach();
    const task_id = text(task, 'task_id');
    // Stops before the other pages are told if there was no contact or saveCare gives a falsy
    // answer, so the task stays as it is.
    if (!care || !(await saveCare({ depot_id, vip_id, wh_status: '1', task_id, ...care }))) return;
    tellOfCare(vip_id, task_id);
    page.reload();
  },

  /** Asks which task a record was made for. The member then counts as done in that task. */
  async chooseVipTask(record: ServerRecord) {
    const textData = await covered(Brel.task.getVipTaskList({ vip_id }));
    const menu = { textTitle: '请选择关联任务', textData, valueName: 'task_id', valueTextName: 'title' };
    const task = (await VekApiUI.showMiddleMenu<ServerRecord>(menu))?.value;
    if (!task) return;
    const task_id = text(task, 'task_id');
    const params = { wh_id: text(record, 'wh_id'), task_id };
    const service = 'MiraBrelService.Vip.UpdateVipCareRecordService';
    // The link is saved first. If that fails, the member isn't marked as done in the task.
    if (!(await save({ service, params, done: '关联任务成功', failed: because('关联任务失败'), repeatable: true }))) return;
    // Shows the link in the third list at once, before markInTask is answered.
    lists[2]!.update(record, { ref_id: task_id, task_name: text(task, 'title') });
    // Uses the clerk of the record, and the signed-in user only if the record names none.
    await markInTask({ task_id, clerk_id: text(record, 'clerk_id') || USERID, state: '2', vip_id });
    page.reload();
  },
});

VekApi.on('RefreshVipConcernRemark', page.reload);
