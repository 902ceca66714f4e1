/*
 * Lists special attendance applications for an approver, narrowed by a search text and by kinds.
 * The chosen kinds live in kindIds and the text in searchStr; a tap on a kind changes kindIds but
 * loads nothing until confirmKinds() or a search reloads the list. ready() must have set reload
 * before that.
 */
import { $, definePage, onVekOpClick, type ServerRecord, VekApiUI } from 'core';
import { draw, failureBlock, oneAtATime, request, rowsOf } from 'kit';
import { approver, approverTabs, listApplications, takeSearch } from '../../_applications';
import { openSpecial } from '../../_openers';
import { specialService } from '../../_services';

const all = '全部';
let searchStr = '';
let kindIds: string[] = [];
let reload: () => void;

/** The applications for special attendance that the user has to decide. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    reload = listApplications({
      tabs: approverTabs,
      service: `${specialService}.QueryClerkOrManagerAppRecordService`,
      countService: `${specialService}.QueryClerkOrManagerPendingApplicaService`,
      // Without a chosen kind the service gets -1; kinds 61 and 62 give "61,62".
      query: () => ({ ...approver, searchStr, specialShiftId: kindIds.join() || '-1' }),
      stateField: 'STATE',
    });
  },

  refresh: (): void => reload(),

  doSearch(): void {
    searchStr = takeSearch();
    page.refresh();
  },

  /** Loads the kinds when the filter opens, unless they are there. */
  loadKinds: oneAtATime(async (): Promise<void> => {
    if (!$('.slide-ico').hasClass('dw') || $('.kinds .vek-op').length) return;
    const { success, msg, data } = await request(`${specialService}.QueryVqSpecialShiftsService`);
    if (!success)
      return void $('.kinds')
        .empty()
        .append(failureBlock('load-more', { msg: msg || '加载筛选列表失败' }, page.loadKinds));
    // The entry for all kinds uses its own name as its id, by which onKindClick() later tells it
    // from real kinds.
    const kinds = [{ specialShiftId: all, specialShiftName: all }, ...rowsOf(data)];
    draw('.kinds', 'kind', kinds).children().first().addClass('checked');
  }),

  onKindClick(_kind: ServerRecord, chip: HTMLElement) {
    onVekOpClick(chip, (isChosen) => {
      // Choosing "全部" clears every other chip, while choosing a kind clears just "全部". Several
      // kinds can thus be chosen together, but never along with "全部".
      if (isChosen)
        $(chip)
          .siblings(chip.getAttribute('val') === all ? '*' : `[val="${all}"]`)
          .removeClass('checked');
    });
    const checked = $('.kinds .checked').toArray();
    kindIds = checked.map((one) => one.getAttribute('val')!).filter((id) => id !== all);
  },

  confirmKinds() {
    // The selector wants the class dw, so a filter that is already closed isn't opened by this
    // click.
    $('.slide-ico.dw').trigger('click');
    page.doSearch();
  },

  onItemClick: (application: ServerRecord) => openSpecial(application, 'html/depot/kq_sp_xq'),
});
