/*
 * Adds, changes or deletes a day that matters to a member. `ready` fills the form and keeps the
 * check that `doSave` needs before overwriting an existing day. The categories are fetched at the
 * first tap on their row and then kept for the page's life.
 */
import { $, definePage, VekApiUI } from 'core';
import { dayOf, form, oneAtATime, text } from 'kit';
import { type FieldValue, loadItems } from '../../../shared/fieldRows';
import { keep, showEntry } from '../../_entry';
import { vip_id } from '../../_member';

const { importantday_id, importantdayData } = device.page.params;
/**
 * Without an id this is 0, which makes the entry a new one: no delete button, no check for
 * changes, and no free repeat.
 */
const id = text({ importantday_id }, 'importantday_id') || 0;
const q71 = 'Vek.Q71.API.dll/Vek.Q71.API';

let categories: FieldValue[] = [];
let isCurrent: () => Promise<boolean>;

/** A day that a member would like to be remembered on. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    isCurrent = showEntry({
      entry: importantdayData,
      all: { service: `${q71}/Q71_Output_VipImportantDay`, params: { pageIndex: 0, pageSize: 1000, vip_code: vip_id } },
      idName: 'id',
      // The date is cut to its day, while the other fields pass unchanged. `labels` pairs the
      // category's code with the field that holds its name.
      rows: (day) => ({ ...day, vip_import_date: dayOf(text(day, 'vip_import_date')) }),
      labels: { vip_day_code: 'vip_day_name' },
    });
    $('.delete').toggleClass('dn', !id);
  },

  async chooseCategory() {
    const list = { property_table: 'D0210', dict_group_id: '1014', property_field: 'VIP_IMPORTANT_DAY' };
    // An empty result isn't kept as an answer, so the next tap asks again.
    if (!categories.length) categories = await loadItems(`${q71}/Q71_OutPut_DictPropertyList`, list, '获取纪念日类目失败');
    if (categories.length) await form.choose('vip_day_code', '纪念日', categories, ['value', 'shown']);
  },

  chooseDay: () => form.chooseDate('vip_import_date'),

  doSave: oneAtATime(async () => {
    if (form.isMissing({ vip_day_code: '请选择类目', vip_import_date: '请选择纪念日日期' })) return;
    if (id && !(await isCurrent())) return;
    const service = `${q71}/Q71_Update_VipImportantDay`;
    const params = { vip_code: vip_id, id, ...form.values() };
    const what = `${id ? '修改' : '新增'}纪念日信息`;
    await keep({ service, params, repeatable: Boolean(id) }, what, 'onAddVipImportantDay', !id);
  }),

  doDelete: () =>
    keep(
      { service: `${q71}/Q71_Delete_VipImportantDay`, params: { id, vip_code: vip_id } },
      '删除纪念日信息',
      'onAddVipImportantDay',
    ),
});
