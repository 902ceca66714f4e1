/*
 * Sends a pick order in one of two ways, and the form field `way` decides which rows are shown and
 * which path `confirm` takes. The form is built first, then the courier is shown and the rest is
 * filled in by `prefill`. A change of courier is saved on its own, before anything is sent.
 */
import { $, definePage, getTemplateHtml, VekApiUI } from 'core';
import { form, PopUp, save, text } from 'kit';
import { chooseCourier, loadCouriers } from '../../../../_couriers';
import { ownStore } from '../../../../_user';
import { drawDelivery, finish, hasClerk, prefill, sendByCourier, showCourier, submit } from '../../../_delivery';
import { ofPickOrder, orderChanged } from '../../../_services';

const { order } = device.page.params;
const picksub_id = text(device.page.params, 'picksub_id');

const ways = [
  { value: '0', name: '发快递' },
  { value: '1', name: '顾客自提' },
];
/**
 * Any value but '1' means by courier, also when no way has been chosen yet.
 */
const isFetched = () => form.value('way') === '1';

const rows = (template: string) => getTemplateHtml(VekApiUI.getTemplateByID(template), {});

/** Warns of a wrong mobile number, but allows it: a customer without one may fetch her goods too. */
function checkPhone(): void {
  // Eleven digits are expected, with 1 first and 3 to 9 second: 12345678901 gets the warning
  // because of its 2. An empty field gets none.
  const number = form.value('client_tel');
  if (number && !/^1[3-9]\d{9}$/.test(number)) void VekApiUI.showToast('手机号码有误，请重填');
}

async function handToCustomer(): Promise<void> {
  if (!hasClerk()) return;
  const { clerk_id, client_name, client_tel, remark } = form.values();
  const pickup = { clerk_id, picksub_id, depot_id: ownStore(), client_name, client_tel, remark };
  const sent = { ...pickup, method_type: 'POST', content_type: 'application/json' };
  if (await submit('mira-service-bills/api/bills/omnichannel/lading/submit', sent)) finish(sent);
}

/** Sends a pick order by courier, or hands it to the customer who fetches it. */
export const page = definePage({
  ready() {
    PopUp.open();
    drawDelivery();
    // The rows have to be in the form before the handler below is attached, since it is bound to
    // the elements that exist at that moment.
    $('form').prepend(rows('way')).append(rows('pickup'));
    form.field('client_tel').on('change', checkPhone);
    showCourier(order);
    // The row of the courier can be tapped only if the order allows a change.
    if (text(order, 'ALLOW_EDITLOGISTICS') === '1') form.rowOf('logistics_id').attr('tap', 'changeCourier');
    void prefill(picksub_id);
  },

  close: PopUp.close,

  async chooseWay() {
    const options = {
      textTitle: '选择发货方式',
      textData: ways,
      valueName: 'value',
      valueTextName: 'name',
      textDefault: form.value('way'),
    };
    const way = (await VekApiUI.showMiddleMenu<(typeof ways)[0]>(options))?.value;
    // Leaving the menu without a choice keeps the present way and its rows.
    if (!way) return;
    form.fill('way', way.value, way.name);
    $('.by-courier').toggleClass('dn', isFetched());
    $('.by-customer').toggleClass('dn', !isFetched());
  },

  async changeCourier() {
    const couriers = await loadCouriers();
    const courier = couriers && (await chooseCourier(couriers, form.value('logistics_id')));
    if (!courier) return;
    const params = { picksub_id, logistics_id: text(courier, 'LOGISTICS_ID') };
    const change = { service: `${ofPickOrder}/EC_Upd_DepotPickLogistics`, params, failed: '修改物流公司失败' };
    // The form shows the new courier only after the server has taken it. Otherwise the parcel
    // could be sent with one courier on the screen and another in the order.
    if (!(await save({ ...change, repeatable: true }))) return;
    showCourier(courier);
    // The courier stays changed, even if nothing is sent after all.
    VekApiUI.sendEvent(orderChanged);
  },

  async confirm() {
    if (isFetched()) await handToCustomer();
    else if (form.value('logistics_id')) await sendByCourier(picksub_id);
    else void VekApiUI.showToast('请先选择物流公司');
  },
});
