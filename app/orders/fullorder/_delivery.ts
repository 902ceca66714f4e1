// The form of the dialogs in which goods leave the store: courier, parcel number, and the clerk who sends them.
import { $, definePage, openScanner, type ServerRecord, VekApiUI } from 'core';
import { form, PopUp, recordOf, request, rowsOf, save, text } from 'kit';
import { ownStore } from '../_user';
import markup from './_delivery.html';
import { ofPickOrder, ofSubOrder } from './_services';

const { params, frame } = device.page;
/** Whether only the parcel number is asked for. The opener then does the rest. */
const isEditing = params.type === 'edit';
let hasEnded = false;

/** Draws the form into the page's element of the class `delivery`. */
export function drawDelivery(): void {
  $('.delivery').append(markup);
  $('.delivery').on('keyup', 'input', ({ key, currentTarget }) => void (key === 'Enter' && currentTarget.blur()));
  if (params.title) $('.sheet-title').text(params.title);
  $('[tap="confirm"]').text(isEditing ? '确定' : '发货');
  form.rowOf('clerk_id').toggleClass('dn', isEditing);
}

export function showCourier(order: unknown): void {
  form.fill('logistics_id', text(order, 'LOGISTICS_ID'), text(order, 'LOGISTICS_NAME'));
}

/** Undefined after a failure, which is shown. */
async function loadClerks(): Promise<ServerRecord[] | undefined> {
  VekApiUI.loader.show();
  const department_id = text(params, 'department_id') || ownStore();
  const { success, msg, data } = await request(`${ofSubOrder}/Q71_Output_ClertListByDepot`, { department_id });
  return success ? rowsOf(data) : void VekApiUI.showToast(msg || '获取导购列表失败');
}

/** Fills in what the back office knows already. A clerk who isn't in the store's list counts too, but her name isn't known. */
export async function prefill(picksub_id: string): Promise<void> {
  VekApiUI.loader.show();
  const { success, msg, data } = await request(`${ofPickOrder}/EC_Output_DepotPickLogistics`, { picksub_id });
  if (!success) return void VekApiUI.showToast(msg || '获取发货信息失败');
  const known = recordOf(data);
  if (!form.value('ship_id')) form.fill('ship_id', text(known, 'SHIP_ID'));
  const id = text(known, 'SEND_USER_ID');
  const clerk = id && (await loadClerks())?.find((one) => text(one, 'CLERK_ID') === id);
  if (id && !form.value('clerk_id')) form.fill('clerk_id', id, text(clerk, 'CLERK_NAME'));
}

export function hasClerk(): boolean {
  if (!form.value('clerk_id')) void VekApiUI.showToast('请选择发货导购!', 1000);
  return Boolean(form.value('clerk_id'));
}

/** Answers the opener, and closes the pop-up or the window that holds this page. */
export function finish(answer: ServerRecord): void {
  hasEnded = true;
  if (frame !== 'content') return PopUp.answer(answer);
  VekApiUI.answer(answer);
  device.windows.close();
}

/** Records that the goods have left. True when they have. */
export async function submit(service: string, params: ServerRecord): Promise<boolean> {
  return !hasEnded && Boolean(await save({ service, params, failed: '发货失败' }));
}

export async function sendByCourier(picksub_id: string): Promise<void> {
  const { ship_id, logistics_id, clerk_id } = form.values();
  if (!ship_id) {
    void VekApiUI.showToast('快递单号不能为空!', 1000);
    return VekApiUI.focusInput(form.field('ship_id').val(''));
  }
  if (isEditing) return finish({ ship_id });
  if (!hasClerk()) return;
  const isSent = await submit(`${ofPickOrder}/EC_Upd_DepotPickSendSure`, {
    picksub_id,
    ship_id,
    logistics_id,
    send_user_id: clerk_id,
  });
  if (isSent) finish({ ship_id, clerk_id, clerk_name: form.shown('clerk_id') });
}

const delivery = definePage({
  scan: () => void openScanner((code) => delivery.getScanner(code)),

  getScanner(code: unknown) {
    if (typeof code === 'string') form.fill('ship_id', code.trim());
  },

  async chooseClerk() {
    const clerks = await loadClerks();
    if (clerks) await form.choose('clerk_id', '发货导购', clerks, ['CLERK_ID', 'CLERK_NAME']);
  },
});
