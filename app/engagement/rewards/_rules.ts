import { html, type Markup, type ServerRecord } from 'core';
import { number, text } from 'kit';

/** The names of the kinds of rewards. Kinds without a name aren't shown. */
const kinds: Record<string, string> = {
  1001: '签到',
  1002: '经验分享',
  1005: '答题学习',
  1007: '会员入会',
  1008: '会员分配',
  1009: '会员标签维护',
  1010: '365会员维护',
  1011: '本月生日会员维护',
  1012: '精细化推广',
};

export const kindOf = (group: ServerRecord): string => kinds[text(group, 'type')] ?? '';

/** Staff aren't told that a forwarded share earns gold. */
export const isHidden = (subType: string): boolean => subType === '10020003';

type Words = [before: string, after: string];

/** The words before and after a rule's threshold. The amount of gold follows them. */
const lines: Record<string, Words> = {
  10010002: ['连续签到', '天，额外赠送'],
  10020001: ['每天发的前', '个帖，每个奖励'],
  10020002: ['每天评论大于等于', '次，奖励'],
  10020004: ['评论单个重要帖大于等于', '次，奖励'],
  10020006: ['获赞数量达', '个时，奖励'],
  10030001: ['按时完成且正确率首次达', '%，奖励'],
  10070001: ['通过APP办理', '个会员入会，奖励导购'],
  10070002: ['通过APP办理会员入会人数达', '人，额外奖励导购'],
  10080001: ['分配', '个会员给导购，奖励导购'],
  10080002: ['累计分配会员人数达', '人，额外奖励导购'],
  10090001: ['打完整标签会员数达', '个，奖励导购'],
  10100001: ['累计维护', '个会员，奖励导购'],
  10110001: ['累计维护', '个生日会员，奖励导购'],
  10120001: ['累计转发', '个推广方案，奖励导购'],
  10120002: ['每转发一个推广方案阅读人数达', '人时，奖励导购'],
};
const plain: Record<string, string> = { 10010001: '每天签到奖励', 10020005: '评为优秀评论，每条奖励' };

const earned = (gold: string | number): Markup => html`<b class="gold">${gold}</b>个金币`;

/** A rule in one line, such as "每天签到奖励5个金币"; empty for rules that the app doesn't know. */
export function describeRule(rule: ServerRecord): Markup {
  const subType = text(rule, 'sub_type');
  const [least, most, gold] = ['require_num', 'require_num_max', 'receive_sum'].map((name) => number(rule, name));
  if (subType === '10050001') return html`当${least}%<得分率<=${most}%时，奖励${earned(gold!)}`;
  const words = lines[subType];
  if (words) return html`${words[0]}${least}${words[1]}${earned(gold!)}`;
  return plain[subType] ? html`${plain[subType]}${earned(gold!)}` : html``;
}

/** The wording in the edition that has a mall of its own. */
const mallLines: Record<string, Words> = {
  10020001: ['每天发的前', '个帖,每个奖励'],
  10020002: ['每天评论大于等于', '次,奖励'],
  10020004: ['评论单个重要帖大于等于', '次,奖励'],
  10030001: ['按时完成且正确率首次达', '%,奖励'],
};

export function describeMallRule(rule: ServerRecord): Markup {
  const subType = text(rule, 'sub_type');
  const gold = earned(text(rule, 'receive_sum') || 0);
  if (subType === '10010001') return html`每天签到奖励${gold}<span class="text-link">更多></span>`;
  if (subType === '10020005') return html`筛选论坛中的优秀评论,每条奖励${gold}`;
  const words = mallLines[subType];
  return words ? html`${words[0]}${text(rule, 'require_num') || 0}${words[1]}${gold}` : html`${text(rule, 'remark')}`;
}
