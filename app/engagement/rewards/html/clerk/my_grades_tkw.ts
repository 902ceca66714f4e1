/*
 * Shows the user's gold and a list of earning rules that can be unfolded, and leads to the gold
 * log and to the partner's mall. One record delivers it all: its answer sets both sums and
 * `rules`, from which showRules then draws without another request. Whether the list is unfolded
 * is kept in the button's class `open`, which toggleRules reads.
 */
import { $, definePage, rowsOf, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { draw, record, text, worded } from 'kit';
import { openPartner } from '../../../../home/shared/partners';
import { openLog } from '../../_log';
import { describeMallRule, isHidden } from '../../_rules';

const shownAtFirst = 3;

let rules: ServerRecord[] = [];

/** The staff of this edition spend their gold in the mall of a partner. */
export const tkwPage = definePage({
  ready() {
    VekApiUI.initLayout();
    const gold = record({
      service: worded('MiraBrelService.user_extend.QueryUserExtendService', '查询我的金币数量失败'),
      query: { userId: VekApi.getLoginUser().USERID },
      // Tells whether there is more to unfold: three rules give false, four give true.
      fields: (found) => ({ hasMore: rowsOf(Vek.getVal(found, 'rewardSettings', '1')).length > shownAtFirst }),
      loaded(found) {
        const sums = Vek.getJson(Vek.getVal(found, 'userExtend', '1'));
        $('.balance').text(text(sums, 'reward_sum') || 0);
        $('.earned').text(text(sums, 'accumulated_reward_sum') || 0);
        rules = rowsOf(Vek.getVal(found, 'rewardSettings', '1'));
        // Each load folds the list again, even if the user had unfolded it.
        tkwPage.showRules(false);
      },
    });
    VekApiUI.addEventCallback('onRefreshMyGradesConversion', () => void gold.reload());
    VekApiUI.addEventCallback('backGole', () => void gold.refresh());
  },

  showRules(isOpen: boolean) {
    const shown = rules.slice(0, isOpen ? undefined : shownAtFirst).filter((rule) => !isHidden(text(rule, 'sub_type')));
    const place = draw('.rules', 'rule', shown, (rule) => ({ line: describeMallRule(rule) }));
    if (!shown.length) place.html('<div class="nodata">暂无数据</div>');
    $('.unfold')
      .toggleClass('open', isOpen)
      .text(isOpen ? '点击收起' : '展开更多');
  },

  toggleRules: () => tkwPage.showRules(!$('.unfold').hasClass('open')),

  onListItemClick(rule: ServerRecord) {
    // Only the sign-in rule leads on to a page; a tap on another rule does nothing.
    if (text(rule, 'sub_type') === '10010001')
      VekApiUI.openWindow('base', 'attendance_rules', { title: '签到规则', content: 'html/clerk/attendance_rules' });
  },

  ongoldclick: () => openLog('我的金币流水', $('.balance').text()),
  onconversionclick: () => openPartner('jbscdh', { title: '金币兑换' }),
});
