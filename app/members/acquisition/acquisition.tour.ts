/*
 * Opens the acquisition pages for the tour, with scheme ids and periods taken from the records.
 */
import type { Openings, Records } from '../../../tools/tour';

/**
 * The position matters: the openings use the scheme at 0 as the running one and that at 2 as the
 * ended one.
 */
const scheme = (at: number) => (db: Records) => {
  const { id, name, begin, end } = db.acquisitionSchemes[at]!;
  return { title: name, scheme_id: id, date: `${begin}~${end}` };
};
const ranking = ({ acquisitionSchemes: [first] }: Records) => ({ schemeId: first!.id, date: `${first!.begin}~${first!.end}` });

export const openings: Openings = {
  'html/vip/pull/vip_new': { title: '会员拉新' },
  'html/vip/pull/vip_new_detail': [
    { name: 'running', title: '拉新方案', params: scheme(0) },
    { name: 'ended', title: '拉新方案', params: scheme(2) },
  ],
  'html/vip/pull/vip_new_analysis': { title: '会员拉新分析', taps: ['本月'] },
  'html/vip/pull/vip_sort': [
    { name: 'store', title: '会员拉新排名', params: ranking },
    { name: 'country', title: '会员拉新排名', params: ranking, taps: ['全国排行', '新会员'] },
  ],
};
