/*
 * Lists the parameters with which these message pages open, by path. Each needs a title from
 * outside.
 */
import type { Openings } from '../../../../tools/tour';

export const openings: Openings = {
  'html/msg/365vip': { params: { title: '365服务会员' } },
  'html/msg/vip_month_birth': { params: { title: '本月生日会员', hide_birth: '1' } },
  'html/msg/style_nosale_7': { params: { title: '7天无销售' } },
  'html/msg/style_nosale_15': { params: { title: '15天无销售' } },
};
