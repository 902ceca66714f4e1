import { Brel, VekApi, VekApiUI, type RequestResult, type ServerRecord } from 'core';

type Callback<T> = ((value: T) => unknown) | null;

/** In this edition the brand's WeChat account, SMS channel and live stock are all reached through this gateway. */
const gateway = 'MiraBrelService.PlatformService';

const requestFor = (action: string, fields: object = {}) => ({ ...fields, action, invoke_user_id: VekApi.getLoginUser().USERID });
const invoke = (action: string, fields?: object): Promise<RequestResult> => VekApi.invoke(gateway, requestFor(action, fields));

const listOf = (value: unknown): ServerRecord[] => (VekApi.isArray(value) ? value : []);

interface TemplateMessage {
  /** The WeChat ids of the receivers, joined with ",". */
  open_id: string;
  template_id: string;
  /** The message's fields as JSON text. */
  data: string;
  url?: string;
  miniprogram?: unknown;
  /** "1": the message is sent once, and the platform passes it on to all members. */
  isAllVip?: string | number;
  [field: string]: unknown;
}

/** The toast after a missing answer. It warns against sending again, because the members could get the message twice. */
const mayBeSent = '没有收到答复，可能已经发送。再次发送，会员可能重复收到';

const blankMessage = { template_id: '', data: '', url: '', miniprogram: '' };

const vip = {
  /** All members of the user, beginning with those who bought last. */
  getVipList: (): Promise<RequestResult> =>
    VekApi.invoke('MiraBrelService.Vip.QueryVipListService', {
      select_type: '',
      viptype_id: '',
      isWechatVip: '',
      active_type: '',
      order_column: '1',
      order_type: '1',
    }),
};

const wx = {
  /** The templates for reminders to members. */
  async getAllPrivateTemplate(callback?: Callback<ServerRecord[]>): Promise<ServerRecord[]> {
    const { success, data } = await invoke('getAllPrivateTemplate');
    const templates = listOf(success && VekApi.getJson(data).template_list).filter(({ title }) => title === '会员提醒');
    VekApi.callFunction(callback, templates);
    return templates;
  },

  /**
   * Sends the message to one receiver after another. The callback gets the ids of the messages that the platform
   * accepted; the result's data has them with their receivers. The result is a success if at least one message was
   * accepted, and `unanswered` if none was for sure but some may have been.
   */
  async sendTemplateMessage(message: TemplateMessage, callback?: Callback<{ msg_id: string }[]>): Promise<RequestResult> {
    const receivers = String(VekApi.getVal(message, 'open_id', true));
    const isForAll = String(VekApi.getVal(message, 'isAllVip', true)) === '1';
    const openIds = isForAll ? [receivers] : receivers.split(',').filter(Boolean);
    const sent: { msg_id: string; open_id: string }[] = [];
    let isUnsure = false;
    for (const open_id of openIds) {
      const { success, unanswered, data } = await invoke('sendTemplateMessage', {
        ...VekApi.extend({ ...blankMessage }, message),
        open_id,
      });
      const taken = listOf(success && VekApi.getJson(data).list).filter(({ msgid }) => msgid);
      sent.push(...taken.map(({ msgid }) => ({ msg_id: msgid, open_id })));
      isUnsure ||= unanswered === true;
      void VekApiUI.showToast(taken.length ? '发送成功' : unanswered === true ? mayBeSent : '发送失败');
    }
    const missed = openIds.length - sent.length;
    // Without these numbers the user would see only the last result, and might send to all again, or to nobody.
    if (sent.length && missed > 0)
      void VekApiUI.showToast(`${sent.length}位发送成功，${missed}位${isUnsure ? '没有确认' : '发送失败'}`);
    if (openIds.length)
      VekApi.callFunction(
        callback,
        sent.map(({ msg_id }) => ({ msg_id })),
      );
    return { success: sent.length > 0, msg: '', data: sent, unanswered: isUnsure && !sent.length };
  },

  /** A QR code of the brand's WeChat account; an empty record when there is none. */
  async getQrCode(code: string, callback?: Callback<ServerRecord>): Promise<ServerRecord> {
    const { success, data } = await invoke('createQrCode', { code });
    const picture = success ? VekApi.getJson(data) : {};
    VekApi.callFunction(callback, picture);
    return picture;
  },
};

const sms = {
  /** Sends an SMS to the holders of member cards. A failure is shown to the user, and the callback isn't called. */
  async sendSms(cards: string | ServerRecord, message: string, callback?: Callback<RequestResult>): Promise<RequestResult> {
    const fields = VekApi.isObject(cards) ? cards : { vip_card_ids: cards };
    const result = await invoke('sendSMSByMembers', { ...fields, message });
    const isSent = result.success && listOf(result.data).some(({ messageId }) => messageId);
    const refusal = !result.success && result.msg === '手机号不存在' ? result.msg : '发送短信失败';
    const reason = result.unanswered === true ? mayBeSent : refusal;
    void VekApiUI.showToast(isSent ? '发送短信成功' : reason);
    if (result.success) VekApi.callFunction(callback, result);
    return result;
  },
};

interface LiveStock {
  clothing_id: string;
  /** The pieces available in the store, and in the whole company. */
  ava_nums: number;
  dealer_nums: number;
}

/** The stock by SKU id, and the server's rows. */
type LiveStocks = { _items_: ServerRecord[]; _length_: number } & Record<string, LiveStock | any>;
type OnStock = ((stock: LiveStocks | undefined, result: RequestResult) => unknown) | null;

function stocksOf(rows: ServerRecord[]): LiveStocks {
  const stocks: LiveStocks = { _items_: rows, _length_: rows.length };
  for (const { productNo, colorNo, sizeNo, availableNum, corpAvailableNum } of rows) {
    if (!productNo || !colorNo || !sizeNo) continue;
    const clothing_id = `${productNo}${colorNo}${sizeNo}0`;
    stocks[clothing_id] = {
      clothing_id,
      ava_nums: VekApi.getFloatValue(availableNum),
      dealer_nums: VekApi.getFloatValue(corpAvailableNum),
    };
  }
  return stocks;
}

const style = {
  /**
   * The live stock of a style in a store, by the store's code. The first argument may be a record with all values; the
   * callback then comes second.
   */
  async getPlatformStock(
    store: string | ServerRecord,
    style_id?: string | OnStock,
    callback?: OnStock,
    color_id = '',
    size_id = '',
  ): Promise<LiveStocks | undefined> {
    if (VekApi.isObject(store)) {
      const read = (name: string) => VekApi.getVal(store, name, true);
      return style.getPlatformStock(
        read('department_user_id'),
        read('style_id'),
        style_id as OnStock,
        read('color_id'),
        read('size_id'),
      );
    }
    const request = requestFor('getQarnStock', { storeNo: store, productNo: style_id, colorNo: color_id, sizeNo: size_id });
    const result = await VekApi.invoke(gateway, request);
    void Brel.common.addRequestLogService({
      service_code: gateway,
      service_sub_code: request.action,
      state: result.success ? '1' : '0',
      error: result.msg,
      req_data: JSON.stringify(request),
    });
    const stocks = result.success ? stocksOf(listOf(result.data)) : undefined;
    callback?.(stocks, result);
    return stocks;
  },
};

/** The members that only this edition adds to `Brel`. */
export interface Platform {
  vip: typeof vip;
  wx: typeof wx;
  sms: typeof sms;
  style: typeof style;
}

Object.assign(Brel, { wx, sms });
Object.assign(Brel.vip, vip);
Object.assign(Brel.style, style);
