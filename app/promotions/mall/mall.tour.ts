/*
 * Gives the title and parameters with which each page of the mall's activities is opened, taking
 * the ids from the test data.
 */
import type { Openings } from '../../../tools/tour';

export const openings: Openings = {
  'html/promotion/mall/list': { title: '商场活动通知' },
  'html/promotion/mall/promotion_detail': {
    title: '活动详情',
    params: ({ mallActivities }) => ({ p0320_id: mallActivities[0].id }),
  },
  'html/promotion/mall/sku_stock': {
    // The ids must fit together: the style's class has to be among the first group's codes, and
    // the colour has to be one of that style's.
    params({ mallActivities, goodsGroups, goodsPlans, styleColors, styles }) {
      const { classCodes, id: group_id } = goodsGroups[0];
      const ofGroup = styles.filter(({ classCode }) => classCodes.includes(classCode)).map(({ id }) => id);
      const { styleId: style_id, colorId: color_id } = styleColors.find(({ styleId }) => ofGroup.includes(styleId))!;
      return { p0320_id: mallActivities[0].id, group_id, plan_id: goodsPlans[0].id, style_id, color_id };
    },
  },
};
