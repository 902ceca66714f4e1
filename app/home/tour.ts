/*
 * Tells the tour how to open each home page: as which user or edition, with which title and
 * params, or by a function run from another page.
 */
import type { Openings } from '../../tools/tour';

export const openings: Openings = {
  'html/index_my': [{ name: 'clerk' }, { name: 'office', user: 'office' }],
  'html/index_my_text': {},
  'html/index_slide_menu': { from: 'index', run: () => core.Vek.eval('showSliedMenu')() },
  'html/index_add_menu': { from: 'index', run: () => core.Vek.eval('showAddMenu')() },
  'html/menu/groups': { title: '全部菜单', user: 'manager' },
  'html/menu/sub_ment': {
    title: '菜单',
    user: 'manager',
    // Picks the first group with `userType` '2' whose parent is not '-1'.
    params: ({ menuGroups }) => ({
      groupId: menuGroups.find(({ parentId, userType }) => parentId !== '-1' && userType === '2')!.id,
    }),
  },
  'html/hux/person/person_center': { title: '个人资料', edition: 'hux' },
};
