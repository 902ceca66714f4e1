import { $, definePage, Vek } from 'core';
import { onNewDay } from '../list/newDay';
import * as PopUp from '../popup';
import { createGroup, type FilterAnswer, type FilterGroup, type GroupOptions } from './group';
import { movedOn } from './parts';

export type { FilterAnswer, FilterGroup, FilterValue } from './group';

type Groups = FilterGroup | FilterGroup[] | false;
/** Asks the server for groups; undefined when it failed. */
type Load = () => Promise<Groups | undefined>;

const markup = `
  <div class="dialog-mask side" tap="leave"><div class="drawer" role="dialog" aria-modal="true" aria-label="筛选" tabindex="-1">
    <div class="filter"></div>
    <div class="btns"><button type="button" class="btn" tap="reset">重置</button><button type="button" class="btn primary" tap="confirm">确定</button></div>
  </div></div>`;

const head = `
  <div class="sheet-head">
    <div></div><div class="sheet-title">筛选</div><button type="button" class="icon-close" tap="cancel" aria-label="关闭"></button>
  </div>`;

/**
 * Makes a page a panel of filters that comes in from the right. The page is a table of groups and nothing else:
 *
 *     export const page = filterPanel(() => [{ code: 'sex', name: '性别', items: { 男: '1', 女: '2' } }]);
 *
 * Groups that the server has to be asked for are a function; the others show at once. The opener gives the last answer
 * as `filters`. The next one also has what no group asks for, unless the panel `isWhole`. Without a choice it is -1, as
 * after a tap beside the panel or on the mark that `hasHead` gives it.
 *
 * Where one row depends on another, `onTap` calls `page.reload` with its place, and its function reads `page.getSelects()`.
 */
export function filterPanel(
  getGroups: () => (Groups | Load)[],
  { isWhole = false, hasHead = false, ...options }: GroupOptions & { isWhole?: boolean; hasHead?: boolean } = {},
) {
  const { filters, selectFilters, expandAll, expands } = device.page.params;
  let given: FilterAnswer = { ...(filters ?? selectFilters) };
  /** What each row of the table has become; those that still load are missing. */
  const drawn: (ReturnType<typeof createGroup>[] | undefined)[] = [];
  const drawnGroups = () => drawn.flatMap((row) => row ?? []);

  /** The question of each row that was asked last: an answer to an earlier one is too late. */
  const asked: Promise<unknown>[] = [];

  const page = definePage({
    ready() {
      $(document.body).html(markup);
      if (hasHead) $('.drawer').prepend(head);
      PopUp.open(page.cancel);
      const { top, bottom } = device.facts.safeArea();
      $('.drawer').css({ paddingTop: top, paddingBottom: bottom });
      page.drawAll();
      onNewDay((before) => {
        given = movedOn(page.getSelects(), before);
        page.drawAll();
      });
    },

    getGroups,

    drawAll() {
      drawn.length = 0;
      $('.filter').empty();
      const table = page.getGroups();
      if (!table.length) $('.filter').addClass('nodata').text('暂无数据');
      for (const [at, groups] of table.entries()) {
        const place = $('<div>').appendTo('.filter');
        if (typeof groups === 'function') void page.load(at, place, groups);
        else page.draw(at, place, groups);
      }
    },

    async load(at: number, place: JQuery, ask: Load) {
      place.removeClass().addClass('load-more loading').empty();
      const question = (asked[at] = ask());
      const groups = await question;
      if (asked[at] !== question) return;
      const unread = [groups || []].flat().find((group) => Vek.getVal(group, 'items', '1') === undefined);
      if (groups !== undefined && !unread) return page.draw(at, place, groups);
      place.removeClass();
      if (unread) page.drawUnread(place, unread);
      // Without a name of its own the failure would seem to be that of the group above.
      else place.append('<div class="filter-title">其他条件</div>');
      const again = $('<button type="button" class="btn soft small">重试</button>').on(
        'click',
        () => void page.load(at, place, ask),
      );
      place.append($('<div class="load-more">').append('加载失败', again));
    },

    /** What was chosen there before can only be taken back: nobody knows its name. */
    drawUnread(place: JQuery, group: FilterGroup) {
      const code = String(Vek.getVal(group, 'code', '1'));
      const take = () => (given[code] = '');
      const { element } = createGroup(group, given, { ...options, isOpen: true, onTap: take });
      element.find('.vek-op').toggleClass('checked', !given[code]).attr('aria-selected', String(!given[code]));
      place.addClass('unread').append(element);
    },

    /** Asks for a row of the table anew. It then shows what the opener gave, as at first. */
    reload(at: number) {
      drawn[at] = undefined;
      void page.load(at, $('.filter').children().eq(at), page.getGroups()[at] as Load);
    },

    draw(at: number, place: JQuery, groups: Groups) {
      const isOpen = (group: FilterGroup) =>
        [expandAll, Vek.getVal(expands, Vek.getVal(group, 'code', '1'), '1')].map(String).includes('1');
      drawn[at] = [groups || []].flat().map((group) => createGroup(group, given, { ...options, isOpen: isOpen(group) }));
      place.removeClass().append(drawn[at].map(({ element }) => element));
    },

    leave: PopUp.leave,

    /** Nothing is asked for any more, also not what only the opener knows. */
    reset() {
      given = {};
      for (const group of drawnGroups()) group.reset();
      $('.unread .vek-op').trigger('click');
    },

    getSelects(): FilterAnswer {
      // Nobody can tell what belongs to a row that hasn't come: until then all stays.
      const isComplete = drawn.filter(Boolean).length === $('.filter').children().length;
      const answer: FilterAnswer = isWhole && isComplete ? {} : { ...given };
      for (const group of drawnGroups()) group.write(answer);
      return answer;
    },

    confirm() {
      PopUp.answer(page.getSelects());
    },

    cancel: () => PopUp.answer(-1),
  });
  return page;
}
