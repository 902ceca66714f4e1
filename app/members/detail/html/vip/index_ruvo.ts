/*
 * Changes the member page for one edition: the wardrobe tab and the clerk get other names, the
 * points become a plain number without a unit, and the options do not depend on the user being a
 * manager.
 */
import { basePage, Brel, changePage, VekApi } from 'core';
import { text } from 'kit';
import type { memberTabs } from '../../_tabs';
import type { page } from './index';

const base = basePage<typeof page & typeof memberTabs>();

/** The stores of this edition sell tea. */
changePage<typeof base>({
  getTabs: () => base.getTabs().map((tab) => (tab.name === '衣橱' ? { ...tab, name: '茶柜' } : tab)),
  getOptions: async () => Brel.VipOpts.getVipOptions(),
  describe: (member) => ({ ...base.describe(member), clerkTitle: '专属茶艺师: ' }),

  getFigures: (member) =>
    base
      .getFigures(member)
      .map((figure) =>
        figure.field === 'vip_score' ? { ...figure, value: VekApi.getFloatValue(text(member, 'vip_score')), unit: '' } : figure,
      ),

  // The base page passes this number to the 365 window. It may be empty, so canOpenYearCare does
  // not test it.
  yearCarePhone: () => text(device.page.params, 'vip_phone'),
  canOpenYearCare: () => true,
});
