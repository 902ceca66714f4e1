/*
 * Lists how the member pages are opened for the tour: with which title, user, edition and
 * parameters, and what is tapped afterwards. A page has either one opening or several with names,
 * and parameters that depend on the records are given as a function of them.
 */
import type { Openings, Records } from '../../../tools/tour';

/** Among the first store's members who have bought something lately: the one with the most bills in the latest month. */
function regular({ bills }: Records) {
  // The first bill left here sets the month, so the bills have to come newest first. At least one
  // must match, or `own[0]` is undefined.
  const own = bills.filter(({ storeId, memberId, state }) => storeId === '101' && memberId && state === 'settled');
  const recent = own.filter(({ soldAt }) => soldAt.slice(0, 7) === own[0]!.soldAt.slice(0, 7));
  const countOf = (id: string) => recent.filter(({ memberId }) => memberId === id).length;
  // Sorts the member ids by their number of bills, highest first: for bills of A, B and B the
  // result is B. On a tie the member whose bill comes first wins, as the sort is stable.
  return { vip_id: recent.map(({ memberId }) => memberId).sort((a, b) => countOf(b) - countOf(a))[0], query_type: '0' };
}

/**
 * Shared by the openings of the archive, which spread it and add their own taps or user.
 */
const archive = { title: '会员档案', params: { menuType: 1 } };
const options = '[aria-label="更多"]';

export const openings: Openings = {
  'html/index_vip_tkw': [
    { name: 'clerk', title: '会员' },
    { name: 'office', title: '会员', user: 'office' },
    { name: 'shortcut', title: '生日会员', user: 'office', params: { select_type: '3', depot_id: '101' } },
    { name: 'options', title: '会员', user: 'manager', taps: [options] },
    { name: 'choosing', title: '会员', taps: ['多选', '全选'] },
  ],
  'html/vip/vip_manage': [
    { name: 'cards', ...archive, taps: ['.views-btn'] },
    { name: 'birthdays', title: '生日会员', params: { filter_condition: '2' }, taps: [options] },
  ],
  'html/vip/vip_manage_tkw': archive,
  'html/vip/vip_manage_vuq': [
    { name: 'archive', ...archive, user: 'manager', taps: [options] },
    {
      name: 'birthdays',
      title: '本月生日会员',
      params: { msg_type_id: '1003', hide_birth: '1', birthdayDate_beg: '03-01', birthdayDate_end: '03-31' },
    },
  ],
  'html/vip/vip_groups_edit': { title: '会员分组', edition: 'vuq' },
  'html/vip/add_boby': {
    title: '添加宝宝资料',
    params: {
      rightBtnIcon: 'icon-f311',
      paramBobyList: [{ vip_name: '周小满', vip_sex: '2', vip_birth: '2020-05-21', vip_height: '112' }, {}],
    },
  },
  'html/vip/search_vip': [
    { name: 'start', title: '查会员' },
    { name: 'found', title: '查会员', taps: ['搜索'] },
  ],
  'html/vip/active_member': { title: '活跃会员' },
  'html/vip/vip_buy_history': { title: '购买纪录', params: regular },
};
