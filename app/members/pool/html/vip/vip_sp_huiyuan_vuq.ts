/*
 * Gives the page of a clerk's applications another filter and source; the decisions themselves
 * stay as they are in base.
 */
import { basePage, changePage } from 'core';
import { text } from 'kit';
import { drawSideFilter, sourceOfYears } from '../../_ofYears';
import type { page } from './vip_sp_huiyuan';

const base = basePage<typeof page>();

changePage<typeof page>({
  drawFilter: () => drawSideFilter(() => base.doSearch()),
  getSource: () => sourceOfYears('examine/detail', text(device.page.params, 'vip_extend_id')),
});
