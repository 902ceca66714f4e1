/*
 * Adds tiles for groups of members to the page of one clerk's members. A tap on a tile sets
 * queryType, which the list's source sends along, and refresh then reloads the list and counts the
 * groups anew. Ordinary behaviour is still reached through base.
 */
import { $, basePage, changePage, createRows, definePage, VekApiUI } from 'core';
import { latest, rowsOf, text } from 'kit';
import { countGroups, memberGroups } from '../../../shared/groups';
import { chosen } from '../../_chosen';
import { idOf } from '../../_members';
import { drawSideFilter, sourceOfYears } from '../../_ofYears';
import type { page } from './vip_fenpei_detail';

const base = basePage<typeof page>();
const clerkId = text(device.page.params, 'vip_extend_id');
const memberCentre = 0;
/**
 * The escaped \${name} stays in the string as it is, for createRows to fill in from each group.
 */
const tile = `<div class="kind" tap="chooseGroup"><b class="figure" count="\${name}">-</b><div class="figure-name">\${name}</div></div>`;

let queryType = memberGroups[0]!.type;
const readNumbers = latest(() => countGroups(memberCentre, clerkId));

async function count(): Promise<void> {
  const result = await readNumbers();
  if (!result) return;
  if (!result.success) return void VekApiUI.showToast(result.msg || '获取数据失败');
  const numbers = new Map(rowsOf(result).map((group) => [text(group, 'TYPENAME'), text(group, 'NUM')]));
  // A group that the answer doesn't mention keeps its former figure, which is the dash at first.
  for (const place of $('[count]')) $(place).text((_, former) => numbers.get(place.getAttribute('count')!) ?? former);
}

function refresh(): void {
  base.refresh();
  void count();
}

/** This edition shows a clerk's members in groups. */
changePage<typeof page>({
  ready() {
    // The first tile is marked to match the initial queryType, and the tiles must exist before
    // count looks for them.
    $('.views').append(createRows(tile, memberGroups)).children().first().addClass('active');
    base.ready();
    void count();
  },

  drawFilter: () => drawSideFilter(() => base.doSearch()),
  // Given as a function, so that a query can read the queryType of the moment.
  getSource: () => sourceOfYears('allocated/detail', clerkId, () => ({ queryType })),
  refresh,

  nameTransfer: (chosenCount, total) => `转移（${chosenCount}/${total}）`,
  // The ids are listed even when all members are chosen.
  getTransferred: () => ({ vip_id: chosen.ids().join() }),
  getUnbound: (member) => ({ vip_id: idOf(member) }),
});

definePage({
  chooseGroup({ type }: { type: string }, chosenTile: HTMLElement) {
    queryType = type;
    $(chosenTile).addClass('active').siblings().removeClass('active');
    refresh();
  },
});
