import { VekApi, VekApiUI } from 'core';
import { oneAtATime, recordOf, save, text } from 'kit';
import { getAllVips, hasFilter, listed } from '../_listed';

const mobileApi = 'Vek.Mobile.API.dll/Vek.Mobile.API';
const frameName = 'vip_birth_slide';
let isOpen = false;

/** The request that adds the members of the list to the message; undefined when they can't be read, which is shown. */
async function addition(msg_id: string): Promise<Parameters<typeof save>[0] | undefined> {
  const { query_type: cond, paramName: keyf_word, vip_extend_id: clerk_id, query_type_sub, menu_type } = listed._d_quer_filter;
  if (!hasFilter() && query_type_sub === '0' && menu_type === 0)
    return { service: `${mobileApi}/Mobile_Input_SendMsgVipByCond`, params: { msg_id, clerk_id, cond, keyf_word } };
  // `Mobile_Input_SendMsgVipByCond` knows only the categories of the member tab: from any other list it would reach others.
  const vip_id_list = (await getAllVips())?.map((member) => text(member, 'vip_id')).join();
  return vip_id_list === undefined
    ? undefined
    : { service: `${mobileApi}/Mobile_Input_SendMsgVipList`, params: { msg_id, vip_id_list } };
}

const writeToList = oneAtATime(async () => {
  if (!listed.total) return void VekApiUI.showToast('列表中没有会员');
  const { USERID: user_id, USERNAME: user_name } = VekApi.getLoginUser();
  VekApiUI.loader.show();
  const { success, data } = await VekApi.invoke(`${mobileApi}/Mobile_Output_SendMsgId`, { user_id, user_name });
  const msg_id = success && text(recordOf(data), 'MSG_ID');
  if (!msg_id) return void VekApiUI.showToast('获取待发短信编号失败');
  const change = await addition(msg_id);
  if (!change) return;
  VekApiUI.loader.show('将当前列表会员加入待发列表...');
  if (!(await save({ ...change, failed: '将当前列表会员加入待发列表失败' }))) return;
  await VekApiUI.showToast('当前列表会员加入待发列表成功');
  VekApiUI.openWindow('base', 'sms_template', {
    title: '发送短信',
    content: 'html/sms/templates',
    rightBtnIcon: 'icon-f311',
    msg_id,
  });
});

/** Opens or closes the menu from which one message goes to all members of the list. */
export async function toggleGroupMenu(): Promise<void> {
  if (isOpen) return device.windows.closeFrame(frameName);
  isOpen = true;
  const menus = [{ MENU_ICO: 'icon-f802', MENU_BGCOLOR: '#F87585', MENU_TEXT: '群发短信' }];
  const choice = await VekApiUI.showRightSlideMenu({ frameName, eventName: 'vip_birth_slide_op', menus });
  isOpen = false;
  if (String(choice?.data.index) === '0') await writeToList();
}
