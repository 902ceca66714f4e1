import { definePage, type ServerRecord, VekApiUI } from 'core';
import { covered, list, type List, money, oneAtATime, recordOf, request, text } from 'kit';
import { me } from '../../../_me';
import { bindToMember } from '../../_binding';
import { openPlans } from '../../_plans';

const services = 'MiraBrelService.drp.precard';

let cards: List<ServerRecord>;

/** The stored-value cards that the user has bought. Each card can be bound to a member. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    page.TheCardList();
    VekApiUI.addEventCallback('BackData', cards.refresh);
  },

  TheCardList() {
    cards = list({
      service: `${services}.PageQueryUserBuyCardService`,
      tabs: { 全部: '-1', 已绑定: '1', 未绑定: '0' },
      pageSize: 15,
      query: ({ page: pageIndex, size: pageSize, tab: state_type }) => ({
        query_type: '0',
        ...me(),
        state_type,
        pageIndex,
        pageSize,
      }),
      fields(card) {
        const isBound = text(card, 'STATE') === '1';
        return {
          isFree: !isBound,
          member: isBound ? `${text(card, 'VIP_NAME')}(${text(card, 'CARD_ID')})` : '',
          balance: money(text(card, 'ICCARD_AMOUNT')),
        };
      },
    });
  },

  /** Binds a card to a member, or without a card the user's own account. */
  async onBindOrTheCard(card?: ServerRecord) {
    if (await bindToMember(card && text(card, 'ICCARD_ID'))) cards.refresh();
  },

  /** Opens the balance of the member to whom the user's account is bound. */
  onRightBtnClick: oneAtATime(async () => {
    const { success, msg, data } = await covered(request(`${services}.QueryUserBindCardInfoService`, me()));
    if (!success) return void VekApiUI.showToast(msg || '查询我的储值失败');
    const objs = recordOf(data);
    if (objs && Object.keys(objs).length) {
      VekApiUI.openWindow('base', 'my_card', { title: '我的储值', content: 'html/kqf/my_card', rightBtnText: '储值明细', objs });
    } else if (await VekApiUI.confirmPop({ msg: '该账户没有绑定会员，是否绑定?', showHead: false })) await page.onBindOrTheCard();
  }),

  onBuy: openPlans,

  /** Cards can't be returned yet, so no row has a button for this. */
  onBackCard: (TheJe: string) =>
    VekApiUI.openWindow('base', 'apply_black_card', { title: '申请退卡', content: 'html/kqf/apply_black_card', TheJe }),
});
