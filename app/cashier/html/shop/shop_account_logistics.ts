import { $, Brel, definePage, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { draw, money, number, oneAtATime, recordOf, request, rowsOf, save, text } from 'kit';
import { passes } from '../../_checks';
import { isPresale, mode } from '../../_mode';
import { bill_id, depot_id, ofBill } from '../../_sale';
import { chooseArea } from '../../checkout/_areas';
import { fillForm, isFormComplete, mark, readForm, setPickUpStore } from '../../checkout/_consignee';
import { mayNameSender, mustNameSender } from '../../checkout/_settings';

const { event_name, isorgan_send, bill_vip_id, bill_info } = device.page.params;
const services = 'miraBillsOmniChannelService.omnichannel.presale';
const hasAnswer = typeof event_name === 'string' && event_name !== '';
const answer = (isDone: boolean) => VekApiUI.sendEvent(event_name, isDone, device.page.window, device.page.frame);

/** Whether the clerk may choose the store that ships each line. */
let offersSender = false;

/** The bill's delivery record and its lines, and the record from which the form was filled last. */
let logistics: ServerRecord = {};
let lines: ServerRecord[] = [];
let filled: ServerRecord = {};
/** The number of the clerk's latest choice. An address that was requested for an earlier one is ignored. */
let lastChoice = 0;

const isShipping = () => text(logistics, 'isoagan_send') === '1';
const hasSender = (line: ServerRecord) => !['', '0'].includes(text(line, 'organ_send_depot'));

const chooseStore = (name: string, title: string, eventName: string, params?: object) =>
  VekApiUI.ask<ServerRecord>({
    url: 'base',
    name,
    inWindow: true,
    eventName,
    params: { title, content: `${mode.folder}/${name}`, depot_id, ...params },
  });

/** Asks where other stores are to send the goods. In a return, shows how many of the goods that they have sent come back. */
const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.freight').toggleClass('dn', isPresale);
    if (!isPresale) void Brel.setRightTopBillSaleDepotInfo(bill_info);
    void page.doShow();
  },

  /** Whether each line has to name its shipping store. Undefined after a failure, which is shown. */
  async needsSenders(): Promise<boolean | undefined> {
    const [may, must] = await Promise.all([mayNameSender(), mustNameSender()]);
    if (offersSender !== (may === '1')) {
      offersSender = may === '1';
      page.setStleList();
    }
    return may === undefined || must === undefined ? undefined : offersSender && must === '1';
  },

  async getBillLogistics(): Promise<ServerRecord | undefined> {
    VekApiUI.loader.show();
    const { success, data } = await VekApi.Pos.checkOutStockJava(bill_id, null, depot_id, bill_vip_id ?? '');
    return success ? Vek.getJson(data) : undefined;
  },

  /** Undefined after a failure, which is shown. */
  async getDepotAddress(store: string): Promise<ServerRecord | undefined> {
    VekApiUI.loader.show();
    const { success, msg, data } = await request(`${services}.QueryDepotMsgService`, { v1: { depot_id: store } });
    return success ? (recordOf(data) ?? {}) : void VekApiUI.showToast(msg || '获取店铺地址信息失败');
  },

  async doShow(): Promise<void> {
    const record = await page.getBillLogistics();
    if (!record) {
      const question = { msg: '获取单据物流信息失败，是否重试？', sureText: '重试', cancelText: '返回' };
      return (await VekApiUI.confirmPop(question)) ? page.doShow() : device.windows.close();
    }
    logistics = record;
    lines = rowsOf(Vek.getVal(record, 'SUBLIST', true));
    // Goods that another store sells can only go by courier.
    const isSoldElsewhere = !isPresale && !['', '0', depot_id].includes(text(bill_info, 'S_DEPARTMENT_ID'));
    $('#delivery_mode .vek-op:not([val="0"])').toggleClass('dn', isSoldElsewhere);
    page.doDeliveryModeChange(isSoldElsewhere ? '0' : text(record, 'delivery_mode'));
    mark('freight_pay_mode', text(record, 'freight_pay_mode'));
    page.setLogisticsInfo(record);
    page.setStleList();
    $('.goods .form-title').text(isShipping() ? `零售单：${bill_id}` : '原销售单包含全渠道发货，请核实需退货数量：');
    $(isShipping() ? '.goods, .notice' : '.goods, .foot-bar').removeClass('dn');
    // The settings are read only now: without a network their failure would cover the question above.
    void page.needsSenders();
  },

  acceptNotice() {
    $('.notice').addClass('dn');
    $('.address, .foot-bar').removeClass('dn');
  },

  setStleList() {
    draw('.lines', 'line', lines, (line) => ({
      price: money(number(line, 'BILLSUB_SPRICE')),
      own: number(line, 'DEPOT_SEND_NUMS'),
      sent: number(line, 'ORGAN_SEND_NUMS'),
      isReturn: !isShipping(),
      returned: number(line, 'RETURN_NUMS') || '',
      named: offersSender ? '' : text(line, 'organ_send_depotname'),
      sender: offersSender && (text(line, 'organ_send_depotname') || '选择发货地'),
      urged: hasSender(line) ? '' : 'soft',
    }));
  },

  /** Fills the form. If the record names nobody who picks the goods up, the bill's own contact stays. */
  setLogisticsInfo(record: ServerRecord) {
    const orOfBill = (field: string) => text(record, field) || text(logistics, field);
    filled = { ...record, delivery_contact: orOfBill('delivery_contact'), delivery_tel: orOfBill('delivery_tel') };
    fillForm(filled);
  },

  doDeliveryModeChange(deliveryMode: string) {
    mark('delivery_mode', deliveryMode);
    $('.pick-up').toggleClass('dn', !['1', '2'].includes(deliveryMode));
    $('.pick-up-store').toggleClass('dn', deliveryMode !== '2');
  },

  async onDeliveryModeSelected(_record: unknown, option: HTMLElement) {
    const deliveryMode = option.getAttribute('val')!;
    const own = ++lastChoice;
    page.doDeliveryModeChange(deliveryMode);
    page.setLogisticsInfo(deliveryMode === '2' ? filled : {});
    if (deliveryMode === '2') {
      if (!isPresale) setPickUpStore('', '');
      return page.onChooseDeliveryDepot();
    }
    const record = await (deliveryMode === '0' ? page.getBillLogistics() : page.getDepotAddress(depot_id));
    if (own !== lastChoice) return;
    if (record) page.setLogisticsInfo(record);
    else if (deliveryMode === '0') void VekApiUI.showToast('获取单据物流信息失败');
    if (deliveryMode === '1' && !isPresale) setPickUpStore(depot_id, '');
  },

  doSelectAddress: (_record: unknown, row: HTMLElement) => chooseArea(Number(row.dataset.level)),

  /** Asks for the store where the customer picks the goods up. They are sent there, so the form gets that store's address. */
  async onChooseDeliveryDepot() {
    const store = await chooseStore('choose_delivery_depot', '选择提货店铺', 'onChooseDeliveryDepot');
    if (!store) return;
    const own = ++lastChoice;
    const [delivery_depot_id, delivery_depot_name] = [text(store, 'department_id'), text(store, 'department_name')];
    setPickUpStore(delivery_depot_id, delivery_depot_name);
    const address = await page.getDepotAddress(delivery_depot_id);
    if (address && own === lastChoice) page.setLogisticsInfo({ ...address, delivery_depot_id, delivery_depot_name });
  },

  /** Asks for the store that ships a line. The page where the clerk chooses it also saves it. */
  async onChooseOrganSendDepot(line: ServerRecord) {
    const store = await chooseStore('choose_organ_depot', '选择全渠道发货地', 'onchoose_organ_depot', {
      bill_id,
      billsub_id: text(line, 'BILLSUB_ID'),
      clothing_id: text(line, 'clothing_id'),
      organ_send_nums: number(line, 'ORGAN_SEND_NUMS'),
    });
    if (!store) return;
    Object.assign(line, { organ_send_depot: text(store, 'department_id'), organ_send_depotname: text(store, 'department_name') });
    page.setStleList();
  },

  doCommit: oneAtATime(async (): Promise<unknown> => {
    const needsSenders = await page.needsSenders();
    if (needsSenders === undefined) return;
    if (needsSenders && !(lines.length && lines.every(hasSender))) {
      $('.sender.soft')[0]?.scrollIntoView({ block: 'center', behavior: 'smooth' });
      return passes('单据存在商品尚未选择全渠道发货地，请选择后再重试');
    }
    const isDone = String(isorgan_send) === '2' || (isFormComplete(page.onChooseDeliveryDepot) && (await page.saveLogistics()));
    if (isDone) return hasAnswer ? answer(true) : device.windows.close();
  }),

  saveLogistics: () =>
    save({
      service: `${services}.UpdateChannelDepotGetService`,
      params: { v1: { ...readForm(), ...ofBill() } },
      failed: '保存物流信息失败',
      repeatable: true,
    }),

  onKeyBackCall() {
    if (!isPresale && hasAnswer) answer(false);
  },
});
