/*
 * Shows a clerk's gold and the rules for earning it, and lets her bind a member card or turn her
 * gold into points. Two requests run side by side: the account fills `exchangeInfos`, the rules
 * bring `rewardSum`, and each calls showBalance when it arrives, so the order of the answers
 * doesn't matter. After a binding, an exchange or a refresh event the account is read again, so
 * that the balance and the offered buttons follow.
 */
import { $, Brel, definePage, html, rowsOf, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { list, number, oneAtATime, readFirst, record, recordOf, request, save, text, worded } from 'kit';
import { openLog } from '../../_log';
import { describeRule, isHidden, kindOf } from '../../_rules';

const queryAccount = 'mira-service-mobile/api/mobile/gold/query/num';
const user_id = VekApi.getLoginUser().USERID;
/**
 * save also takes a function as its service; this one passes the params on to VekApi.invoke.
 */
const invoked = (service: string) => (params: ServerRecord) => VekApi.invoke(service, params);

let exchangeInfos: ServerRecord | undefined;
let rewardSum = '';
let account: ReturnType<typeof record>;

/**
 * A group needs a kind that can be named and a sub_type that isn't hidden. Titles are numbered
 * after this filter, so they run without gaps.
 */
const isTold = (group: ServerRecord) => kindOf(group) && !isHidden(text(group, 'sub_type'));
const rulesOf = (group: ServerRecord) =>
  rowsOf(Vek.getVal(group, 'rewardSettingsList', '1')).filter((rule) => !isHidden(text(rule, 'sub_type')));

/** A clerk's gold, the points that it would give on her own member card, and the rules for earning more. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    account = record({
      at: '.account',
      row: 'account',
      service: worded(queryAccount, '查询当前用户会员绑定信息失败'),
      query: { user_id },
      // Without a card she can bind one. With a card she can exchange, but only while vip_score,
      // the points that her gold would give, is above 0.
      fields: (found) => ({
        canBind: !text(found, 'card_id'),
        canExchange: text(found, 'card_id') && number(found, 'vip_score') > 0,
      }),
      loaded(found) {
        exchangeInfos = found;
        page.showBalance();
      },
    });
    const rules = list({
      at: '.rules',
      row: 'rule',
      service: 'mira-service-mobile/api/mobile/userextend/query',
      query: { method_type: 'GET' },
      rows: ({ data }) => rowsOf(Vek.getVal(data, 'rewardSettingsGroup', '1')).filter(isTold),
      fields: (group, index) => ({
        title: `${index + 1}.${kindOf(group)}`,
        lines: html`${rulesOf(group).map((rule) => html`<div class="row-line">${describeRule(rule)}</div>`)}`,
      }),
      loaded({ result }) {
        rewardSum = text(result.data, 'rewardSum');
        page.showBalance();
      },
    });
    VekApiUI.addEventCallback('onRefreshMyGradesConversion', () => {
      void account.reload();
      rules.reload();
    });
  },

  /** Shows the gold that can be exchanged. Until that is known, it shows the sum that came with the rules. */
  showBalance() {
    // The value is a string, and "0" is truthy: an emptied account shows 0 and doesn't fall back
    // to the older rewardSum.
    const known = text(exchangeInfos, 'user_gold') || rewardSum;
    $('.balance').text(known ? Vek.getFloatValue(known) : '-');
  },

  /**
   * Exchanges all of the clerk's gold. The account is read again first, as she may have earned more since the page was
   * opened.
   */
  onExchangeClick: oneAtATime(async () => {
    const now = await readFirst(() => request(queryAccount, { user_id }), '查询当前用户会员绑定信息失败');
    // If the account can't be read, nothing is exchanged, as the amount to send would be out of
    // date.
    if (!now) return;
    // The fresh account replaces the shared one, so the balance, the checks and the confirmation
    // all use the same figures.
    exchangeInfos = recordOf(now.data);
    page.showBalance();
    const [gold_num, points] = ['user_gold', 'vip_score'].map((name) => number(exchangeInfos, name));
    if (gold_num! <= 0) return void VekApiUI.showToast('暂无可兑换金币');
    if (points! <= 0) return void VekApiUI.showToast('可兑换积分为0');
    await save({
      service: invoked('miraBillsVipService.vip.gold.GoldExchangeScoreService'),
      params: { user_id, gold_num },
      confirm: { html: html`您的金币将兑换成<b style="color: #c42b2b">${points}</b>积分，确定要兑换吗？` },
      done: '兑换成功',
      failed: '兑换金币失败',
    });
    // Runs whatever save returned: after a lost answer the exchange may have gone through all the
    // same, and the account then shows it.
    await account.reload();
  }),

  async onBindVipClick() {
    const params = { title: '绑定会员卡号', content: 'html/clerk/bind_vip' };
    const question = { url: 'base', name: 'clerk_bind_vip', inWindow: true, eventName: 'onClerkBindVip', params };
    // undefined means that the window gave no answer, so the account is left as it is.
    if ((await VekApiUI.ask(question)) !== undefined) await account.reload();
  },

  /** The header's button "金币明细". */
  onRightBtnClick: () => page.onGoldClick(),

  async onGoldClick() {
    openLog('金币明细', text(await Brel.user.getUserExtendInfos(user_id), 'REWARD_SUM'));
  },

  // my_grades_tkw refreshes its gold on this event.
  onKeyBackCall: () => VekApiUI.sendEvent('backGole'),
});
