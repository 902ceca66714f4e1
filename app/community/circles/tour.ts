import type { Openings, Records } from '../../../tools/tour';

const user = 'clerk';
const rightBtnIcon = 'icon-f311';

/** The page is opened from its feed, which passes a post on. */
const fromDisplay = (taps: string[]) => ({ from: 'html/community/display_circle', title: '陈列圈', user, taps });
const fromCollocation = (taps: string[]) => ({ from: 'html/community/style_collocation', title: '搭配圈', user, taps });

export const openings: Openings = {
  'html/community/display_circle': [
    { title: '陈列圈', params: { rightBtnIcon } },
    { name: 'own', title: '陈列圈', params: { rightBtnIcon }, taps: ['我的'] },
  ],
  'html/community/display_circle_comment': fromDisplay(['[tap="toComment"]']),
  'html/community/display_circle_comments': fromDisplay(['[tap="showComments"]']),
  'html/community/display_circle_view_photoes': fromDisplay(['.photo']),
  'html/community/display_circle_add': { title: '晒晒我的陈列图' },
  'html/community/display_circle_add_choose_week': { title: '选择陈列方案' },
  'html/community/display_circle_add_upload': {
    from: 'html/community/display_circle_add',
    title: '晒晒我的陈列图',
    taps: ['.photo-add'],
  },
  'html/community/style_collocation': { title: '搭配圈', params: { rightBtnIcon } },
  'html/community/style_collocation_comment': fromCollocation(['[tap="toComment"]']),
  'html/community/style_collocation_comments': fromCollocation(['[tap="showComments"]']),
  'html/community/collocation_circle_view_photoes': fromCollocation(['.photo']),
  'html/community/style_collocation_add': { title: '添加搭配圈' },
  'html/community/collocation_check': {
    title: '选择搭配',
    params: ({ collocationPlans }: Records) => ({ filter_condition: collocationPlans[0]!.id }),
  },
};
