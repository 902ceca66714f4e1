/*
 * Adds, changes or deletes one person of a member's family. `showEntry` fills the form in `ready`
 * and returns the check that `doSave` later makes before it overwrites an entry, so `ready` must
 * have run first.
 */
import { $, definePage, VekApiUI } from 'core';
import { dayOf, form, oneAtATime, text } from 'kit';
import { keep, showEntry } from '../../_entry';
import { vip_id } from '../../_member';

const { family_id, familyData } = device.page.params;
/**
 * A missing id becomes 0, which the service gets for a new entry and which counts as false in the
 * checks below.
 */
const id = text({ family_id }, 'family_id') || 0;
const relations = '孩子 母女 父母 母子 姐妹 兄妹 兄弟 姐弟 好友 同事 恋人'.split(' ').map((related) => ({ related }));
/**
 * An entry may hold the sex as a digit or a word; both end as the digit, and anything else as 0.
 */
const sexes: Record<string, string> = { 1: '1', 男: '1', 2: '2', 女: '2' };

const dotted = (day: string) => day.replaceAll('-', '.');

let isCurrent: () => Promise<boolean>;

/** Somebody close to a member, to be added or changed. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    isCurrent = showEntry({
      entry: familyData,
      all: { service: 'com.kelo.app.service.vip.GetRelatedDaoService', params: { vip_id, pageindex: 0, pagesize: 1000 } },
      idName: 'p1032_id',
      rows: (one) => ({
        related_name: text(one, 'related_name'),
        related: text(one, 'related'),
        related_sex: sexes[text(one, 'related_sex')] ?? '0',
        related_birthday: dotted(dayOf(text(one, 'related_birthday'))),
        related_remark: text(one, 'related_remark'),
      }),
    });
    $('.delete').toggleClass('dn', !id);
  },

  chooseRelation: () => form.choose('related', '关系', relations, ['related', 'related']),

  async chooseBirthday() {
    // The form keeps dots and the picker takes hyphens: 2016.05.03 goes in as 2016-05-03 and the
    // choice is dotted again.
    const date = form.value('related_birthday').replaceAll('.', '-');
    const choice = await VekApiUI.showDateChoose({ type: 'date', ...(date && { date }) });
    if (choice) form.fill('related_birthday', dotted(choice.date));
  },

  doSave: oneAtATime(async () => {
    if (form.isMissing({ related_name: '家属名不能为空', related: '关系不能为空', related_birthday: '生日不能为空' })) return;
    if (id && !(await isCurrent())) return;
    const service = 'com.kelo.app.service.vip.AddRelatedDaoService';
    const params = { vip_id, id, ...form.values() };
    // Only a change may be repeated freely; repeating an addition could store the person twice.
    await keep({ service, params, repeatable: Boolean(id) }, `${id ? '修改' : '新增'}家属信息`, 'onAddFamily', !id);
  }),

  doDelete: () =>
    keep(
      { service: 'Vek.Q71.API.dll/Vek.Q71.API/Q71_Delete_VipFamilyMessage', params: { id, vip_code: vip_id } },
      '删除家属信息',
      'onAddFamily',
    ),
});
