import { $, definePage, getParameter, type ServerRecord, VekApiUI } from 'core';
import { form, oneAtATime, save, text } from 'kit';
import { tellList } from '../../_person';
import { Check, passes } from '../../profile/_checks';
import { getJobs } from '../../profile/_choosers';
import { Field, must } from '../../profile/_fields';
import { createPhoto } from '../../profile/_photo';
import { bringUpToDate, readUser } from '../../profile/_record';
import { drawRows, fillRows, gather, onClerkRowClick, refill, settle } from '../../profile/_rows';

const user_id = getParameter('clerk_id') || getParameter('user_id');
const photo = createPhoto({ uploading: '正在上传头像...', failed: '上传头像失败' });
const checks = [
  Check.given('user_mobile'),
  Check.mobile,
  Check.given('user_name'),
  Check.given('user_hire_date'),
  Check.given('user_birthday'),
  Check.given('user_code'),
  Check.given('shift_id'),
  Check.distinctNumbers,
  Check.identity,
];

let clerk: ServerRecord | undefined;
let jobs: Awaited<ReturnType<typeof getJobs>>;

/** A clerk's record. With the parameter `edit_able` "0" it is read-only. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    drawRows(
      [Field.fixedCode, must(Field.mobile), must(Field.name), must(Field.sex('0', '1', '2'))],
      [Field.jobNoAsTyped, Field.position, must(Field.shift), must(Field.hired)],
      [must(Field.birthday), Field.identity, Field.address, Field.remark],
    );
    if (String(device.page.params.edit_able) === '0') {
      form.lock();
      $('.portrait-pic').removeAttr('tap').prop('disabled', true);
    }
    clerk = await readUser(user_id);
    if (!clerk) return;
    refill(() => page.setClerkInfo(clerk!));
    $('.loaded').removeClass('dn');
    jobs = await getJobs();
    page.nameJob();
  },

  setClerkInfo(record: ServerRecord) {
    fillRows(record);
    if (!photo.isNew()) photo.showStored(text(record, 'user_img'), text(record, 'user_sex'));
    page.nameJob();
  },

  /** Shows the name of the clerk's role. A role without a name here is kept until the user chooses another. */
  nameJob() {
    const role = form.value('role_id');
    form.fill('role_id', role, jobs?.find(({ value }) => value && value === role)?.valueText ?? '');
  },

  changePhoto: photo.choose,
  onClerkRowClick,

  onModify: oneAtATime(async () => {
    if (!clerk || !(await passes(gather(), checks)) || !(await bringUpToDate(page.setClerkInfo))) return;
    const values = gather();
    // A photo that can't be uploaded doesn't hold back the rest of the record.
    const user_img = (await photo.upload()) ?? photo.stored();
    const isSaved = await save({
      service: 'keloBrelService.service.user.UpdatebyWfUserService',
      params: { ...values, user_img, user_id },
      done: '修改导购信息成功',
      failed: '修改导购信息失败',
      repeatable: true,
    });
    if (!isSaved) return;
    settle();
    photo.showStored(user_img, values.user_sex);
    tellList('0');
  }),
});
