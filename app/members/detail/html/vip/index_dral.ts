/*
 * Changes the member page for one edition: its own set of tabs, options that do not depend on the
 * user being a manager, and figures that lose their tap except for the total.
 */
import { basePage, Brel, changePage } from 'core';
import { openAbout, vip_id } from '../../_member';
import { plainer, withoutTap } from '../../_plainer';
import { care, type memberTabs, recommended, tagsByBrand, wardrobe } from '../../_tabs';
import type { page } from './index';

const base = basePage<typeof page & typeof memberTabs>();

// The members written after plainer(base) replace any of the same name that it brings.
changePage<typeof base>({
  ...plainer(base),
  detailsQuery: () => ({ vip_id }),
  describe: (member) => ({ ...base.describe(member), photoSex: '' }),
  getOptions: async () => Brel.VipOpts.getVipOptions(),
  getTabs: () => [wardrobe, recommended, tagsByBrand, care],
  getFigures: (member) => base.getFigures(member).map((figure) => (figure.field === 'total' ? figure : withoutTap(figure))),
  onCouponClick: () => openAbout('vip_coupons', '优惠劵列表', 'html/vip/vip_coupons'),
});
