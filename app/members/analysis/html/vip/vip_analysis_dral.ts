import { $, basePage, changePage, type ServerRecord, VekApi } from 'core';
import { figure } from 'kit';
import { breakdown } from '../../_breakdown';
import type { page } from './vip_analysis';

const base = basePage<typeof page>();

/** This edition shows less: no validity, no activations and no tables of clerks. */
changePage<typeof page & typeof breakdown>({
  ready() {
    $('.types > [val="6"], .of-clerks').remove();
    base.ready();
  },

  /** In this edition an empty store means all stores. */
  doSearch() {
    base.getDatas();
    base.getPieData();
  },

  describeNumbers: (found: ServerRecord) =>
    Object.fromEntries(['total', 'scale', 'new_num'].map((name) => [name, figure(VekApi.getVal(found, name) ?? '-')])),

  initPic: (chart, at, slices) => breakdown.drawPie(chart, at, slices, { radius: ['75%', '100%'], minAngle: 15 }),
});
