/*
 * Lists what each sign-in rule pays. A rule that requires 1 day is worded as the daily reward; any
 * other, say 7 days, as an extra reward for a run of that length.
 */
import { definePage, html, VekApiUI } from 'core';
import { list, text, worded } from 'kit';

/** How much gold a sign-in earns. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list({
      service: worded('MiraBrelService.sign.QuerySignInRuleService', '查询签到规则失败'),
      fields(rule, index) {
        const days = text(rule, 'require_num');
        const gold = html`<b class="gold">${text(rule, 'receive_sum')}</b>个金币`;
        return {
          place: index + 1,
          line: Number(days) === 1 ? html`每日签到获得${gold}` : html`连续签到达到${days}天, 额外获得${gold}`,
        };
      },
    });
  },
});
