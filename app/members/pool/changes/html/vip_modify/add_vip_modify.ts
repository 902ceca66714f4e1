import { $, definePage, isValidMobile, type ServerRecord, VekApi, VekApiUI } from 'core';
import { dayOf, form, latest, request, rowsOf, save, text } from 'kit';
import { callPage } from '../../../_members';
import { memberStates, nameOfMemberState, topic } from '../../_states';

const wanted = ['birth_new', 'mobile_new', 'state_new', 'binding_val_new'];
const current = ['birth_old', 'mobile_old', 'state_old', 'binding_val_old'];
const removed = '已解绑';

const box = () => $<HTMLInputElement>('.input-con .ipt');
const unbindButton = () => $('[tap="relieve"]');

/** The id of the member whose data is to change; empty until she is found. */
let vip_id = '';
/** The text of the search box after the last look-up. If a member was found, that is her name and card number. */
let known = '';

const findMembers = latest((search: string) =>
  request(`${topic}.QueryVipListForModifyService`, { department_id: VekApi.getLoginUser().DEPARTID, search }),
);

function empty(names: string[]): void {
  for (const name of names) form.fill(name, '');
}

/** Until the member is found there is nothing to change, so the form is hidden. */
function showForm(isFound: boolean): void {
  $('form').toggleClass('dn', !isFound);
  $('.hint').toggleClass('dn', isFound);
}

function clear(): void {
  vip_id = known = '';
  empty([...current, ...wanted, 'remark', 'process_user_id']);
  showForm(false);
  unbindButton().addClass('dn');
}

function show(member: ServerRecord): void {
  const read = (...names: string[]) => text(member, ...names);
  vip_id = read('VIP_ID');
  known = `${read('VIP_NAME')}(${read('CARD_ID')})`;
  box().val(known);
  // What the clerk has entered for another member must not be saved for this one.
  empty(wanted);
  const birthday = ['YEAR', 'MONTH', 'DAY'].map((part) => read(`VIP_BIRTHDAY_${part}`));
  form.fill('birth_old', birthday.some(Boolean) ? birthday.join('-') : '');
  form.fill('mobile_old', read('VIP_MOBILE', 'VIP_PHONE', 'MOBILE'));
  form.fill('state_old', read('VIP_STATE'), nameOfMemberState(read('VIP_STATE')));
  form.fill('binding_val_old', read('BINDING_APP'), read('BINDING_VAL') || '未绑定');
  showForm(true);
  unbindButton().toggleClass('dn', !read('BINDING_VAL'));
}

/** Asks for the change of a member's birthday, mobile number, state or WeChat binding. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
  },

  /** Runs whenever the clerk leaves the search box. */
  async searchVipCard() {
    const search = String(box().val()).trim();
    if (!search) {
      clear();
      return void VekApiUI.showToast('请输入有效的VIP卡号或手机号');
    }
    if (search === known) return;
    vip_id = '';
    known = search;
    VekApiUI.loader.show('验证VIP信息');
    const result = await findMembers(search);
    if (!result) return;
    const [member] = result.success ? rowsOf(result) : [];
    if (member) return show(member);
    clear();
    box().val('').trigger('input');
    await VekApiUI.showToast('验证VIP失败');
    VekApiUI.focusInput(box());
  },

  async chooseBirthday(): Promise<void> {
    const old = dayOf(form.value('birth_old'));
    const date = form.value('birth_new') || old || '1990-01-01';
    const choice = await VekApiUI.showDateChoose({ type: 'date', date });
    if (!choice) return;
    if (dayOf(choice.date) !== old) return form.fill('birth_new', choice.date);
    await VekApiUI.showToast('修改生日前后不能相同', 500);
    return page.chooseBirthday();
  },

  async enterMobile(): Promise<void> {
    const answer = await VekApiUI.showInputDialog({
      textTitle: '手机号',
      inputType: 'number',
      textDefault: form.value('mobile_new'),
      textHolder: '新手机号',
    });
    if (answer?.index !== 1) return;
    const mobile = String(answer.value);
    const isSame = mobile === form.value('mobile_old');
    if (isValidMobile(mobile) && !isSame) return form.fill('mobile_new', mobile);
    await VekApiUI.showToast(isSame ? '修改手机号前后不能相同' : '手机号码格式不对', 1000);
    return page.enterMobile();
  },

  async chooseState(): Promise<void> {
    const choice = await VekApiUI.showMiddleMenu<(typeof memberStates)[0]>({
      textTitle: '请选择会员状态',
      textData: memberStates,
      valueName: 'code',
      valueTextName: 'name',
      textDefault: form.value('state_new'),
    });
    if (!choice?.value) return;
    const { code, name } = choice.value;
    if (code !== form.value('state_old')) return form.fill('state_new', code, name);
    await VekApiUI.showToast('修改状态前后不能相同', 500);
    return page.chooseState();
  },

  relieve() {
    form.fill('binding_val_new', removed, '未绑定');
    unbindButton().addClass('dn');
  },

  chooseApprover: () =>
    VekApiUI.openWindow('base', 'vip_modify_user', { title: '指定审批人', content: 'html/vip_modify/vip_modify_user' }),

  /** The page that lists the approvers calls this. */
  getPerson: ({ id, name }: { id: string; name: string }) => form.fill('process_user_id', id, name),

  async doSave() {
    if (!vip_id) return void VekApiUI.showToast('请输入有效的VIP卡号或手机号');
    if (!wanted.some(form.value)) return void VekApiUI.showToast('您还没有修改任何资料，请先修改资料后再提交。');
    if (!form.value('process_user_id')) return void VekApiUI.showToast('请选择审批人');
    const saved = await save({
      service: `${topic}.AddVipModifyApplyService`,
      params: { vip_id, department_id: VekApi.getLoginUser().DEPARTID, ...form.values() },
      confirm: '您确定要提交吗?',
      done: '提交成功',
      failed: '提交失败',
      close: true,
    });
    if (saved) callPage(device.page.params.preWin, 'refresh');
  },
});
