/*
 * Tells the tour with which title, user and parameters to open pages. Parameters that depend on
 * the demo data are functions of it.
 */
import type { Openings } from '../../tools/tour';

const footer_file = 'html/templates/foot_commit_btn';

export const openings: Openings = {
  'html/trial/detail': { title: '会员', params: ({ members }) => ({ vip_id: members[0].id, rightBtnText: '关注' }) },
  'html/trial/report': { title: '业绩', user: 'manager', params: { dateType: '3' } },
  'html/trial/form': {
    title: '上报问题',
    params: ({ styleColors }) => {
      // Two pictures, later joined with a comma into the single text that the form reads.
      const imgs = styleColors.slice(0, 2).map(({ picture }) => picture);
      return {
        footer_file,
        problem: { title: '橱窗灯不亮', kind: '1', kind_name: '陈列', level: 1, notify: 1, imgs: imgs.join(), videos: 'a.mp4' },
      };
    },
  },
};
