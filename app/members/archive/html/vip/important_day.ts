import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { dayOf, form, text } from 'kit';
import { type FieldValue, loadItems } from '../../../shared/fieldRows';
import { isAmong, isGoneFrom, keep } from '../../_entry';
import { vip_id } from '../../_member';

const { importantday_id, importantdayData = {} } = device.page.params;
const id = text({ importantday_id }, 'importantday_id') || 0;
const q71 = 'Vek.Q71.API.dll/Vek.Q71.API';

const all = { service: `${q71}/Q71_Output_VipImportantDay`, params: { pageIndex: 0, pageSize: 1000, vip_code: vip_id } };

let categories: FieldValue[] = [];

/** A day that a member would like to be remembered on. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const known: ServerRecord = importantdayData;
    form.fill('vip_day_code', text(known, 'vip_day_code'), text(known, 'vip_day_name'));
    form.fill('vip_import_date', dayOf(text(known, 'vip_import_date')));
    form.fill('remark', text(known, 'remark'));
    $('.delete').toggleClass('dn', !id);
  },

  async chooseCategory() {
    const list = { property_table: 'D0210', dict_group_id: '1014', property_field: 'VIP_IMPORTANT_DAY' };
    if (!categories.length) categories = await loadItems(`${q71}/Q71_OutPut_DictPropertyList`, list, '获取纪念日类目失败');
    if (categories.length) await form.choose('vip_day_code', '纪念日', categories, ['value', 'shown']);
  },

  chooseDay: () => form.chooseDate('vip_import_date'),

  async doSave() {
    if (form.isMissing({ vip_day_code: '请选择类目', vip_import_date: '请选择纪念日日期' })) return;
    const params: ServerRecord = { vip_code: vip_id, id, ...form.values() };
    const isIt = (day: ServerRecord) =>
      text(day, 'vip_day_code') === params.vip_day_code && dayOf(text(day, 'vip_import_date')) === params.vip_import_date;
    const known = { all, idName: 'id', entry: importantdayData };
    const once = id ? { repeatable: true, known } : { lookUp: isAmong(all, isIt) };
    await keep(
      { service: `${q71}/Q71_Update_VipImportantDay`, params, ...once },
      `${id ? '修改' : '新增'}纪念日信息`,
      'onAddVipImportantDay',
      !id,
    );
  },

  doDelete: () =>
    keep(
      {
        service: `${q71}/Q71_Delete_VipImportantDay`,
        params: { id, vip_code: vip_id },
        lookUp: isGoneFrom(all, (day) => text(day, 'id') === String(id)),
      },
      '删除纪念日信息',
      'onAddVipImportantDay',
    ),
});
