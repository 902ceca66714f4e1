import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { dayOf, form, text } from 'kit';
import { isAmong, isGoneFrom, keep } from '../../_entry';
import { vip_id } from '../../_member';

const { family_id, familyData = {} } = device.page.params;
const id = text({ family_id }, 'family_id') || 0;
const relations = '孩子 母女 父母 母子 姐妹 兄妹 兄弟 姐弟 好友 同事 恋人'.split(' ').map((related) => ({ related }));
const sexes: Record<string, string> = { 1: '1', 男: '1', 2: '2', 女: '2' };

const all = { service: 'com.kelo.app.service.vip.GetRelatedDaoService', params: { vip_id, pageindex: 0, pagesize: 1000 } };

const dotted = (day: string) => day.replaceAll('-', '.');

/** Somebody close to a member, to be added or changed. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    const known: ServerRecord = familyData;
    form.fillFrom({
      related_name: text(known, 'related_name'),
      related: text(known, 'related'),
      related_sex: sexes[text(known, 'related_sex')] ?? '0',
      related_birthday: dotted(dayOf(text(known, 'related_birthday'))),
      related_remark: text(known, 'related_remark'),
    });
    $('.delete').toggleClass('dn', !id);
  },

  chooseRelation: () => form.choose('related', '关系', relations, ['related', 'related']),

  async chooseBirthday() {
    const date = form.value('related_birthday').replaceAll('.', '-');
    const choice = await VekApiUI.showDateChoose({ type: 'date', ...(date && { date }) });
    if (choice) form.fill('related_birthday', dotted(choice.date));
  },

  async doSave() {
    if (form.isMissing({ related_name: '家属名不能为空', related: '关系不能为空', related_birthday: '生日不能为空' })) return;
    const params = { vip_id, id, ...form.values() };
    const service = 'com.kelo.app.service.vip.AddRelatedDaoService';
    const isIt = (one: ServerRecord) =>
      ['related_name', 'related'].every((name) => text(one, name) === form.value(name)) &&
      dotted(dayOf(text(one, 'related_birthday'))) === form.value('related_birthday');
    const known = { all, idName: 'p1032_id', entry: familyData };
    const once = id ? { repeatable: true, known } : { lookUp: isAmong(all, isIt) };
    await keep({ service, params, ...once }, `${id ? '修改' : '新增'}家属信息`, 'onAddFamily', !id);
  },

  doDelete: () =>
    keep(
      {
        service: 'Vek.Q71.API.dll/Vek.Q71.API/Q71_Delete_VipFamilyMessage',
        params: { id, vip_code: vip_id },
        lookUp: isGoneFrom(all, (one) => text(one, 'p1032_id') === String(id)),
      },
      '删除家属信息',
      'onAddFamily',
    ),
});
