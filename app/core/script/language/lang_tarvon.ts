import { Brel, Lang } from 'core';

Lang.register({
  YOU_HUI_QUAN: { 'zh-cn': '红包', 'zh-tw': '紅包', 'en-us': 'Gift money' },
  JI_FEN: { 'zh-cn': '返利', 'zh-tw': '返利', 'en-us': 'Rebate' },
  JI_FEN_HUAN_QUAN: { 'zh-cn': '返利换红包', 'zh-tw': '返利換紅包', 'en-us': 'Rebate for gift money' },
  FA_YOU_HUI_QUAN: { 'zh-cn': '发红包', 'zh-tw': '發紅包', 'en-us': 'Send gift money' },
});

const exchange = Lang.get('JI_FEN_HUAN_QUAN');
const send = Lang.get('FA_YOU_HUI_QUAN');

for (const [code, title] of [
  ['C1CC0047', exchange],
  ['C1CC0086', send],
] as const) {
  Brel.Menu.add(code, { itemText: title, win_params: { title } });
}
Brel.VipOpts.add('scoreCoupon', { itemText: exchange, iconBgClass: 'bgc3' });
Brel.VipOpts.add('vip_coupon', { itemText: send, iconBgClass: 'bgc8' });
