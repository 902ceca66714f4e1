import type { Frame } from '@playwright/test';
import { expect, reply, tapAgain, test, typeIn } from '../../../../tools/testing';
import type { TestPhone } from '../../../../tools/testing/phone';

const topic = 'MiraBrelService.vip';
const lookUps = `${topic}.QueryVipListForModifyService`;

const openList = (phone: TestPhone) =>
  phone.open('html/vip_modify/vip_modify_list', { title: '会员资料变更申请', params: { rightBtnText: '+添加申请' } });

/** Members of the first store for whom there is no request yet. */
function members({ backoffice: { db } }: TestPhone) {
  const asked = new Set(db.memberChanges.map(({ memberId }) => memberId));
  return db.members.filter(({ id, storeId, mobile, cardNo }) => storeId === '101' && mobile && cardNo && !asked.has(id));
}

async function find(form: Frame, key: string): Promise<void> {
  await typeIn(form.locator('.input-con .ipt'), key);
}

const changeRow = (form: Frame, name: string) => form.locator('.form-row', { has: form.locator(`[name="${name}"]`) });

async function enterMobile(phone: TestPhone, form: Frame, ...numbers: string[]): Promise<void> {
  let dialog = await phone.opened('html/UI/modal_dialog_input', () => changeRow(form, 'mobile_new').click());
  for (const [at, number] of numbers.entries()) {
    await dialog.locator('input:visible').fill(number);
    const confirm = () => dialog.getByText('确定').click();
    if (at < numbers.length - 1) dialog = await phone.opened('html/UI/modal_dialog_input', confirm);
    else await confirm();
  }
  await expect(form.locator('[name="mobile_new"]')).toHaveValue(numbers.at(-1)!);
}

async function submit(phone: TestPhone, form: Frame): Promise<void> {
  await form.getByText('提交', { exact: true }).click();
  await reply(phone, '您确定要提交吗?');
}

const decide = async (phone: TestPhone, page: Frame, button: string) => {
  await tapAgain(page.getByText(button, { exact: true }));
  await reply(phone, new RegExp(`确定(要)?${button}`));
};

test('a new number and birthday hold once the named approver has agreed', async ({ phone }) => {
  const member = members(phone)[0]!;
  Object.assign(member, { birthday: '1990-05-03' });
  const old = member.mobile;
  const list = await openList(phone);
  const waiting = () => list.locator('.vektab').last().textContent();
  await expect.poll(waiting).toMatch(/^待审批\(\d+\)$/);
  const before = parseInt((await waiting())!.slice(4));
  const form = await phone.opened('html/vip_modify/add_vip_modify', async () =>
    (await phone.page('base')).getByText('+添加申请').click(),
  );
  await find(form, ` ${member.cardNo} `);
  await expect(form.locator('.input-con .ipt')).toHaveValue(`${member.name}(${member.cardNo})`);
  await form.getByText('提交', { exact: true }).click();
  await phone.expectToast('您还没有修改任何资料，请先修改资料后再提交。');

  await enterMobile(phone, form, '12345', old, '19912345678');
  await phone.expectToast('手机号码格式不对');
  await phone.expectToast('修改手机号前后不能相同');
  // The server writes the old birthday without zeros.
  let picker = await phone.opened('html/UI/datechoose_pop', () => changeRow(form, 'birth_new').click());
  picker = await phone.opened('html/UI/datechoose_pop', () => picker.getByText('确定').click());
  await phone.expectToast('修改生日前后不能相同');
  await picker.getByText('今日').click();
  await picker.getByText('确定').click();
  await expect(form.locator('[name="birth_new"]')).not.toHaveValue('');
  const birthday = await form.locator('[name="birth_new"]').inputValue();

  await form.getByText('提交', { exact: true }).click();
  await phone.expectToast('请选择审批人');
  const approvers = await phone.opened('html/vip_modify/vip_modify_user', () => form.getByText('审批人').click());
  await approvers.getByText('许文博').click();
  await expect(form.locator('[name="process_user_id"]')).toHaveValue('3004');
  await submit(phone, form);
  await phone.expectToast('提交成功');
  await expect.poll(waiting).toBe(`待审批(${before + 1})`);
  expect(phone.requests(lookUps)).toHaveLength(1);
  expect(member.mobile).toBe(old);

  const inbox = await phone.open('html/vip_modify/vip_approval', { user: 'office', title: '会员资料变更申请审批' });
  const request = inbox.locator('.row', { hasText: member.name }).first();
  const detail = await phone.opened('html/vip_modify/vip_approval_detail', () => request.click());
  await expect(detail.locator('.fact', { hasText: '手机号' })).toHaveText(`手机号${old} 19912345678`);
  await decide(phone, detail, '同意');
  await phone.expectToast('审批成功');
  expect(member).toMatchObject({ mobile: '19912345678', birthday });

  const found = await phone.open('html/vip/search_vip', { title: '查会员' });
  await found.locator('.ipt').fill('19912345678');
  await found.getByText('搜索').click();
  await expect(found.locator('.row')).toContainText([member.name]);
  const own = await openList(phone);
  await expect(own.locator('.row', { hasText: member.name })).toContainText('已同意');
});

test('what is refused or withdrawn changes nothing', async ({ phone }) => {
  const { db } = phone.backoffice;
  const [refused, withdrawn] = members(phone);
  const model = db.memberChanges[0]!;
  for (const { id, mobile } of [refused!, withdrawn!])
    db.memberChanges.push({
      ...model,
      id: `c${id}`,
      memberId: id,
      userId: '3001',
      approverId: '3004',
      state: '0',
      isApplied: false,
      reason: '',
      changes: { mobile: [mobile, '19912345678'] },
    });
  const inbox = await phone.open('html/vip_modify/vip_approval', { user: 'office', title: '会员资料变更申请审批' });
  await typeIn(inbox.locator('.ipt'), refused!.cardNo);
  const detail = await phone.opened('html/vip_modify/vip_approval_detail', () =>
    inbox.locator('.row', { hasText: refused!.name }).click(),
  );
  await expect(detail.locator('.fact', { hasText: '申请原因' })).toHaveText('申请原因无');
  await decide(phone, detail, '拒绝');
  await phone.expectToast('已拒绝');
  await inbox.getByText('已审批').click();
  await expect(inbox.locator('.row', { hasText: refused!.name })).toContainText('已拒绝');

  const list = await openList(phone);
  await typeIn(list.locator('.ipt'), withdrawn!.cardNo);
  const own = await phone.opened('html/vip_modify/vip_modify_detail', () =>
    list.locator('.row', { hasText: withdrawn!.name }).click(),
  );
  await decide(phone, own, '撤回');
  await phone.expectToast('撤回成功');
  await expect(list.locator('.ipt')).toHaveValue('');
  await expect(list.locator('.row', { hasText: withdrawn!.name })).toContainText('已撤回');
  expect(db.members.filter(({ mobile }) => mobile === '19912345678')).toEqual([]);

  const manager = {
    user: 'manager',
    title: '申请详情',
    params: { id: db.memberChanges.find(({ state }) => state === '0')!.id, user_id: '3001' },
  };
  const seen = await phone.open('html/vip_modify/vip_modify_detail', manager);
  await expect(seen.getByText('指定审批人')).toBeVisible();
  await expect(seen.getByText('撤回')).toHaveCount(0);
});

test('what was entered for one member is never asked for another', async ({ phone }) => {
  const [first, second] = members(phone).filter(({ openId }) => openId);
  const form = await phone.open('html/vip_modify/add_vip_modify', { title: '添加申请' });
  await find(form, first!.mobile);
  await enterMobile(phone, form, '19912345678');
  await form.getByText('解绑').click();
  await expect(form.locator('[name="binding_val_new"]')).toHaveValue('已解绑');
  await find(form, second!.mobile);
  await expect(form.locator('.input-con .ipt')).toHaveValue(new RegExp(second!.cardNo));
  for (const name of ['mobile_new', 'binding_val_new']) await expect(form.locator(`[name="${name}"]`)).toHaveValue('');
  await expect(form.getByText('解绑')).toBeVisible();
  await enterMobile(phone, form, '19912345678');

  await find(form, '没有这个人');
  await phone.expectToast('验证VIP失败');
  await expect(form.locator('[name="mobile_new"]')).toHaveValue('');
  await form.getByText('提交', { exact: true }).click();
  await phone.expectToast('请输入有效的VIP卡号或手机号');
  expect(phone.requests(`${topic}.AddVipModifyApplyService`)).toEqual([]);
});

test('a change that has been made can only be reported, no longer refused', async ({ phone }) => {
  const request = phone.backoffice.db.memberChanges.find(({ state, approverId }) => state === '0' && approverId === '3004')!;
  const [data, state] = [`${topic}.UpdateVipDataService`, `${topic}.UpdateVipModifyApplyStateService`];
  const open = () =>
    phone.open('html/vip_modify/vip_approval_detail', { user: 'office', title: '申请详情', params: { id: request.id } });
  let page = await open();
  const mend = phone.refuse(data, '会员库维护中');
  await decide(phone, page, '同意');
  await reply(phone, '会员库维护中');
  expect(phone.requests(state)).toEqual([]);
  mend();

  // After silence the change may have been made. A clear refusal says that it was not.
  phone.lose(data, 'request');
  await decide(phone, page, '同意');
  await phone.expectToast('没有收到答复，可能已经成功');
  await phone.network('lost');
  await decide(phone, page, '同意');
  await reply(phone, '网络异常');
  await expect(page.getByText('拒绝', { exact: true })).toBeHidden();
  await phone.network('good');
  const mendAgain = phone.refuse(data, '会员库维护中');
  await decide(phone, page, '同意');
  await reply(phone, '会员库维护中');
  await expect(page.getByText('拒绝', { exact: true })).toBeVisible();
  mendAgain();

  const mendState = phone.refuse(state, '审批服务忙');
  await decide(phone, page, '同意');
  await phone.expectToast('审批服务忙');
  await expect(page.getByText('拒绝', { exact: true })).toBeHidden();
  mendState();
  page = await open();
  await expect(page.getByText('重新提交审批结果')).toBeVisible();
  await expect(page.getByText('拒绝', { exact: true })).toBeHidden();
  phone.lose(state, 'answer');
  await tapAgain(page.getByText('重新提交审批结果'));
  await phone.expectToast('没有收到答复，可能已经成功');
  // The request is read anew.
  await expect(page.getByText('重新提交审批结果')).toBeHidden();
  expect(request.state).toBe('1');
  expect(phone.requests(data)).toHaveLength(4);
});
