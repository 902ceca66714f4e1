/*
 * Keeps the lists in a member's archive: photos, family, the people she has introduced, memorial
 * days and changes of level. Photos, family and memorial days are rows that carry the member's id;
 * they are read through `ownRows`, saved through `keepRow` and removed through `dropRow`.
 * Introduced people are not stored as a list but found by the card number of their introducer.
 * Deleting takes two steps, since `dropRow` doesn't look at the owner.
 */
import { now } from '../../../server/days';
import { Refusal, service } from '../../../server/service';
import { levelChanges } from '../../detail/levels';
import { memberOf } from '../../detail/member';
import { memberRow } from '../../rows';
import { dropRow, keepRow, namedRow, ownRows } from '../rows';

const q71 = 'Vek.Q71.API.dll/Vek.Q71.API';

// --------------------------------------------------------------------------------------------------------- Photos

service('com.kelo.app.service.vip.GetVipPhotoDaoService', { form: 'invoke', keys: 'vip_id' }, (ask) =>
  ownRows(ask, ask.db.memberPhotos)
    .sort((a, b) => b.createdAt.localeCompare(a.createdAt))
    .map(({ id, path, createdAt }) => ({ d0214_id: id, vip_photo_url: path, d0214_create_date: createdAt })),
);

service('com.kelo.app.service.vip.AddPhotoDaoService', { form: 'invoke', keys: 'vip_id vip_photo_url' }, (ask) => {
  if (!ask.text('vip_photo_url')) throw new Refusal('请先上传相片');
  // A photo is only ever added here, hence the fixed id "0". The time is stored because the list
  // shows the latest photo first.
  keepRow(ask, ask.db.memberPhotos, '0', { path: ask.text('vip_photo_url'), createdAt: now() });
});

service(
  'keloBrelService.service.vip.GetVipPhotoGroupDelService',
  { form: 'invoke', keys: 'vip_id d0214_id', whose: { d0214_id: 'memberPhotos' } },
  (ask) => {
    // Called only for its refusal: it throws when the photo isn't this member's. It must come
    // before `dropRow`, which would remove the row whichever member it belongs to.
    namedRow(ownRows(ask, ask.db.memberPhotos), ask.text('d0214_id'));
    dropRow(ask.db.memberPhotos, ask.text('d0214_id'));
  },
);

// ----------------------------------------------------------------------------------------------- Family and friends

const all = 'vip_id pageindex pagesize';

// The age is the difference between calendar years: someone born on 2000-12-31 is shown as 25
// throughout 2025. It needs a birthday that begins with a year of four digits, which saving
// ensures.
service('com.kelo.app.service.vip.GetRelatedDaoService', { form: 'invoke', keys: all }, (ask) =>
  ask.page(
    ownRows(ask, ask.db.familyMembers).map(({ id, name, relation, sex, birthday, remark }) => ({
      p1032_id: id,
      related_name: name,
      related: relation,
      related_sex: sex,
      related_birthday: birthday,
      related_age: new Date().getFullYear() - Number(birthday.slice(0, 4)),
      related_remark: remark,
    })),
    0,
  ),
);

service('com.kelo.app.service.vip.GetIntroduceDaoService', { form: 'invoke', keys: all }, (ask) => {
  const { db, user } = ask;
  const { cardNo } = memberOf(ask);
  // The first test matters when the member has an empty card number: otherwise everybody without
  // an introducer would match it. The search covers members of all stores.
  const brought = db.members.filter(({ introducerCardNo }) => introducerCardNo && introducerCardNo === cardNo);
  return ask.page(
    brought.map((member) => ({ ...memberRow(db, member, user), create_date: member.joinedOn })),
    0,
  );
});

service(
  'com.kelo.app.service.vip.AddRelatedDaoService',
  {
    form: 'invoke',
    keys: 'vip_id id related_name related_sex related related_birthday related_remark',
    whose: { id: 'familyMembers' },
  },
  (ask) => {
    const { text } = ask;
    // The birthday may come with dots. "1990.05.01" becomes "1990-05-01" before it is checked and
    // stored, so the table holds one form.
    const [name, relation, birthday] = [text('related_name'), text('related'), text('related_birthday').replaceAll('.', '-')];
    // Sex and remark may stay empty; name, relation and birthday may not.
    if (!name || !relation || !/^\d{4}-\d\d-\d\d$/.test(birthday)) throw new Refusal('家属信息不完整');
    const fields = { name, relation, sex: text('related_sex'), birthday, remark: text('related_remark') };
    // An id of 0, or an empty one, adds a relative. Another id must be among this member's rows,
    // or the call is refused.
    keepRow(ask, ask.db.familyMembers, text('id'), fields);
  },
);

service(`${q71}/Q71_Delete_VipFamilyMessage`, { form: 'invoke', keys: 'id vip_code', whose: { id: 'familyMembers' } }, (ask) => {
  // Refuses a relative of another member before anything is removed.
  namedRow(ownRows(ask, ask.db.familyMembers), ask.text('id'));
  dropRow(ask.db.familyMembers, ask.text('id'));
});

// --------------------------------------------------------------------------------------------------- Memorial days

service(`${q71}/Q71_Output_VipImportantDay`, { form: 'invoke', keys: 'pageIndex pageSize vip_code' }, (ask) => {
  // The categories are picked out once, before the rows are made. A code that is no longer among
  // them gets an empty name, and the day is still listed.
  const categories = ask.db.dictionary.filter(({ list }) => list === '1014 D0210 VIP_IMPORTANT_DAY');
  return ask.page(
    ownRows(ask, ask.db.memorialDays).map(({ id, categoryCode, date, remark }) => ({
      id,
      vip_day_code: categoryCode,
      vip_day_name: categories.find(({ code }) => code === categoryCode)?.name ?? '',
      vip_import_date: date,
      remark,
    })),
    0,
  );
});

service(
  `${q71}/Q71_Update_VipImportantDay`,
  { form: 'invoke', keys: 'vip_code id vip_day_code vip_import_date remark', whose: { id: 'memorialDays' } },
  (ask) => {
    const { text } = ask;
    const [categoryCode, date] = [text('vip_day_code'), text('vip_import_date')];
    // Dots are not converted here as they are for a relative's birthday, so "2024.05.01" is
    // refused.
    if (!categoryCode || !/^\d{4}-\d\d-\d\d$/.test(date)) throw new Refusal('纪念日信息不完整');
    // Replaces category, date and remark together, so a remark left empty in the call clears the
    // stored one.
    keepRow(ask, ask.db.memorialDays, text('id'), { categoryCode, date, remark: text('remark') });
  },
);

service(`${q71}/Q71_Delete_VipImportantDay`, { form: 'invoke', keys: 'id vip_code', whose: { id: 'memorialDays' } }, (ask) => {
  // Checks the owner first, as for photos and relatives; `dropRow` then searches the whole table
  // by id.
  namedRow(ownRows(ask, ask.db.memorialDays), ask.text('id'));
  dropRow(ask.db.memorialDays, ask.text('id'));
});

// ---------------------------------------------------------------------------------------------------------- Levels

service(
  'miraBillsVipService.vip.archives.QueryVipGradeRecordsByVipId',
  { form: 'invokeV3Java', keys: 'v1{ vipcode vip_id depot_id }' },
  levelChanges,
);
