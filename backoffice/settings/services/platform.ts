/*
 * Stands in for an outside platform behind a single service, whose `action` key picks the function
 * to run from `actions`. The goods actions come from their own module and are merged with those
 * for messages, QR codes and stock. An action needs an entry in both `actions` and `platformKeys`,
 * which declares the keys it takes.
 */
import { byId } from '../../server/lookup';
import { goodsActionKeys, goodsActions } from '../../goods/catalog/platform';
import { stockOf } from '../../goods/shelves';
import { queried } from '../../members/list/ofStores';
import { Refusal, service, type Ask } from '../../server/service';

/** What the outside platform of one edition answers, by the action that a call names. */
const actions: Record<string, (ask: Ask) => unknown> = {
  ...goodsActions,

  getAllPrivateTemplate: () => ({
    template_list: [
      { template_id: 'TM00015', title: '会员提醒', content: '{{first.DATA}}{{keyword1.DATA}}{{keyword2.DATA}}{{remark.DATA}}' },
      { template_id: 'TM00021', title: '订单发货通知', content: '{{first.DATA}}{{remark.DATA}}' },
    ],
  }),

  sendTemplateMessage({ db, text }) {
    // Members without an `openId` are skipped first, or an empty `open_id` would match them.
    const isKnown = text('isAllVip') === '1' || db.members.some(({ openId }) => openId && openId === text('open_id'));
    // An unknown receiver is reported by an error code inside the list and not by a refusal, so
    // the call itself succeeds.
    return { list: [isKnown ? { msgid: db.newId(), errcode: 0 } : { msgid: '', errcode: 40003 }] };
  },

  createQrCode: ({ origin, text }) => {
    // The code is encoded for this address, and the whole address is encoded again as a parameter
    // of `codeUrl`. A code "a b" is "a%20b" here and "a%2520b" there, so that one decoding gives
    // back the working address.
    const url = `${origin}/shop/follow?code=${encodeURIComponent(text('code'))}`;
    return {
      ticket: text('code'),
      url,
      codeUrl: `${origin}/BarCodes/Qrcode?code=${encodeURIComponent(url)}`,
      expire_seconds: 2592000,
    };
  },

  sendSMSByMembers(ask) {
    const cards = ask.list('vip_card_ids');
    // With `isAllVip` 1, the members come from the query in the call and the card numbers are
    // ignored.
    const meant = ask.text('isAllVip') === '1' ? queried(ask) : ask.db.members.filter(({ cardNo }) => cards.includes(cardNo));
    const members = meant.filter(({ mobile }) => mobile);
    // Members without a phone number are passed over silently; the call is refused only when
    // nobody is left.
    if (!members.length) throw new Refusal('手机号不存在');
    return members.map(({ mobile }) => ({ mobile, messageId: ask.db.newId() }));
  },

  getQarnStock({ db, text }) {
    const store = db.stores.find(({ code }) => code === text('storeNo'));
    const company = db.stores.filter(({ companyId }) => companyId === store?.companyId);
    // The style must match, while an empty colour or size takes in all of them.
    const skus = db.skus.filter(
      ({ styleId, colorId, sizeId }) =>
        styleId === text('productNo') &&
        (!text('colorNo') || colorId === text('colorNo')) &&
        (!text('sizeNo') || sizeId === text('sizeNo')),
    );
    // `corpAvailableNum` includes the asked store: with 2 free there and 3 in another store of the
    // company, the answer is 2 and 5.
    return skus.map(({ id, styleId, colorId, sizeId }) => ({
      productNo: styleId,
      colorNo: colorId,
      sizeNo: sizeId,
      availableNum: stockOf(db, store?.id ?? '', id).free,
      corpAvailableNum: company.reduce((sum, other) => sum + stockOf(db, other.id, id).free, 0),
    }));
  },
};

/** The keys of each action. A template message may contain any further keys, hence the `*`. */
const platformKeys = [
  ...goodsActionKeys,
  'action=getAllPrivateTemplate invoke_user_id',
  'action=sendTemplateMessage invoke_user_id open_id template_id data url miniprogram?{ * } *',
  'action=createQrCode invoke_user_id code',
  'action=sendSMSByMembers invoke_user_id vip_card_ids? message *',
  'action=getQarnStock invoke_user_id storeNo productNo colorNo sizeNo',
];

service(
  'MiraBrelService.PlatformService',
  {
    form: 'invoke',
    keys: platformKeys,
    whose: {
      invoke_user_id: 'person',
      vip_card_ids: 'member',
      open_id: 'anybody: only who writes with her knows it',
      template_id: 'anybody: all stores have the same templates',
    },
  },
  (ask) => {
    const action = ask.text('action');
    // `Object.hasOwn` keeps inherited names such as "toString" from passing as actions.
    if (!Object.hasOwn(actions, action)) throw new Refusal(`未知的操作：${action}`);
    // The user is checked only when the call carries the key.
    if ('invoke_user_id' in ask.params && !byId(ask.db.users, ask.text('invoke_user_id'))) throw new Refusal('用户不存在');
    return actions[action]!(ask);
  },
);
