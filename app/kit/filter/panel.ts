import { $, definePage, Vek } from 'core';
import { onNewDay } from '../list/newDay';
import * as PopUp from '../popup';
import { createGroup, type FilterAnswer, type FilterGroup, type GroupOptions } from './group';
import { movedOn } from './parts';

type Groups = FilterGroup | FilterGroup[] | false;
/** Loads groups from the server; undefined after a failure. */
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
 * Groups that come from the server are a function; the others show at once. The page that opens the panel passes the
 * last answer as `filters`. Fields of `filters` that belong to no group are kept in the new answer, unless the panel
 * `isWhole`. The answer is -1 if the user cancels, by a tap beside the panel or on the cross that `hasHead` adds.
 *
 * Where one row of the table depends on another, `onTap` calls `page.reload` with the place of the dependent row, whose
 * function reads `page.getSelects()`.
 */
export function filterPanel(
  getGroups: () => (Groups | Load)[],
  { isWhole = false, hasHead = false, ...options }: GroupOptions & { isWhole?: boolean; hasHead?: boolean } = {},
) {
  const { filters, selectFilters, expandAll, expands } = device.page.params;
  let given: FilterAnswer = { ...(filters ?? selectFilters) };
  /** The groups that each row of the table has drawn; undefined for a row that is still loading. */
  const drawn: (ReturnType<typeof createGroup>[] | undefined)[] = [];
  const drawnGroups = () => drawn.flatMap((row) => row ?? []);

  /** The latest request of each row. Answers to earlier requests are ignored. */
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
      // Without a title of its own the failure would seem to belong to the group above.
      else place.append('<div class="filter-title">其他条件</div>');
      const again = $('<button type="button" class="btn soft small">重试</button>').on(
        'click',
        () => void page.load(at, place, ask),
      );
      place.append($('<div class="load-more">').append('加载失败', again));
    },

    /** The values could not be loaded, so the name of the chosen one is unknown. The user can only take the choice back. */
    drawUnread(place: JQuery, group: FilterGroup) {
      const code = String(Vek.getVal(group, 'code', '1'));
      const take = () => (given[code] = '');
      const { element } = createGroup(group, given, { ...options, isOpen: true, onTap: take });
      element.find('.vek-op').toggleClass('checked', !given[code]).attr('aria-selected', String(!given[code]));
      place.addClass('unread').append(element);
    },

    /** Loads a row of the table anew. The row then shows the choice that the opener passed, as at first. */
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

    /** Takes all choices back, also the fields of `filters` that belong to no group. */
    reset() {
      given = {};
      for (const group of drawnGroups()) group.reset();
      $('.unread .vek-op').trigger('click');
    },

    getSelects(): FilterAnswer {
      // While a row is missing, nobody can tell which fields belong to it, so all fields of `filters` stay.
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
