import { announceChoice } from '../state';
import $ from 'jquery';
import { scrollByMouse } from './press';

export interface Tab {
  name?: string;
  icon?: string;
  /** The icon while the tab is chosen. */
  iconActive?: string;
  /** True: this tab is chosen at first. */
  isActive?: boolean;
  /** Attributes of the tab's element. */
  attr?: Record<string, string | number>;
  [field: string]: any;
}

type OnTab = (this: HTMLElement, tab: HTMLElement, pane: HTMLElement, record: Tab) => void;

interface TabOptions {
  tabs: Tab[];
  borderBottom?: boolean | 1 | '1';
  /** The classes of the row. With "tab-bottom2" the tabs are as wide as their names instead of sharing the width. */
  classes?: string;
  /** Whether the tabs have icons. */
  tabico?: boolean;
  onCreateTab?: (this: HTMLElement, tab: HTMLElement, record: Tab, index: number) => void;
  onCreateTabContent?: (this: HTMLElement, pane: HTMLElement, record: Tab) => void;
  /** Called after every tap, also on the chosen tab. */
  onTabClick?: OnTab;
  onTabSelected?: OnTab;
  /** Called in place of choosing the first tab. */
  onInit?: (this: JQuery, tabs: JQuery) => void;
}

declare global {
  interface JQuery<TElement = HTMLElement> {
    /**
     * Makes a strip of tabs, with a pane for each tab. If the markup already has a strip, tabs or panes, they are used
     * in their order.
     */
    createVekTab(options: TabOptions): this;
  }
}

const rowTabs = (row: JQuery) => row.children('.vektab');

/** Finds the strip, its row and the container of the panes in the markup, or makes new ones. */
function layOut(host: JQuery): { strip: JQuery; row: JQuery; panes: JQuery } {
  // A strip within a pane isn't meant.
  const own = (selector: string) =>
    host
      .find(selector)
      .filter((_, element) => !$(element).parentsUntil(host).is('.vektabcontent'))
      .first();
  let panes = own('.vektabcontents');
  if (!panes.length) panes = $('<div class="vektabcontents">').appendTo(host);
  let row = own('.vektabs');
  let strip = own('.vektabpanel, .vektabscon').removeClass('vektabpanel').addClass('vektabscon');
  if (!strip.length)
    strip = $('<div class="vektabscon">')
      .insertBefore(row.length ? row : panes)
      .append(row);
  if (!row.length) row = $('<div class="vektabs">').appendTo(strip);
  scrollByMouse(strip[0]);
  return { strip, row: row.attr('page', '1').removeClass('current'), panes };
}

function fill(tab: JQuery, record: Tab, hasIcon: boolean): void {
  if (!tab.has('.vektabname').length) tab.html('<div class="vektabname-con"><div class="vektabname"></div></div>');
  if (hasIcon && !tab.has('.vektabico').length) tab.prepend('<div class="vektabico">');
  tab
    .find('.vektabname')
    .addClass('text-ov')
    .text(record.name ?? '');
  const { icon = '', iconActive = icon } = record;
  tab
    .find('.vektabico')
    .empty()
    .append([icon, iconActive].map((name, state) => $('<i>').addClass(name).attr('data-state', state)));
  // The attribute also makes the tab usable by keyboard.
  tab.attr({ tap: '', ...record.attr });
  if (record.isActive === true) tab.addClass('active');
}

const offsetOf = (tab: HTMLElement) => tab.offsetLeft - (tab.parentElement!.firstElementChild as HTMLElement).offsetLeft;

/** Scrolls the strip to the chosen tab. The tab before it stays in view, so that the user can also go back. */
function reveal(tab: HTMLElement, strip: JQuery): void {
  const left = offsetOf(tab);
  const [{ clientWidth }] = strip;
  const fitsAtStart = left < clientWidth / 2 && left + tab.offsetWidth <= clientWidth;
  strip.scrollLeft(fitsAtStart ? 0 : left - ($(tab).prev('.vektab').outerWidth() ?? 0));
}

/** Makes the arrow keys choose the tab beside the focused one. */
function step(event: JQuery.KeyDownEvent): void {
  const side = ({ ArrowLeft: 'prev', ArrowRight: 'next' } as const)[event.key as 'ArrowLeft'];
  if (!side) return;
  event.preventDefault();
  $(event.currentTarget)[side]('.vektab').attr('tabindex', 0).trigger('focus').trigger('click');
}

$.fn.createVekTab = function (this: JQuery, options: TabOptions) {
  const { tabs: records, classes = '', borderBottom, tabico } = options;
  if (!this.length || !Array.isArray(records)) return this;
  const { strip, row, panes } = layOut(this);
  row.addClass([classes, Number(borderBottom) === 1 ? 'tab-bottom' : '']).toggleClass('tcenth', row.hasClass('tab-bottom2'));
  if (records.length && rowTabs(row).length > records.length) row.empty();
  // When the strip is made again, for example with other numbers in the names, the chosen tab stays chosen unless a
  // record names another one.
  if (records.some(({ isActive }) => isActive === true)) rowTabs(row).removeClass('active');

  const [formerTabs, formerPanes, time] = [rowTabs(row).toArray(), panes.children().toArray(), Date.now()];
  records.forEach((record, index) => {
    const tab = formerTabs[index] ?? $('<div class="vektab">').appendTo(row)[0];
    fill($(tab).attr('tab_id', time + index), record, tabico === true);
    if (!formerTabs[index]) options.onCreateTab?.call(tab, tab, record, index);
    const pane = formerPanes[index] ?? $('<div class="vektabcontent">').appendTo(panes)[0];
    $(pane).attr('tab_id', time + index);
    if (!formerPanes[index]) options.onCreateTabContent?.call(pane, pane, record);
  });

  const tabs = rowTabs(row);
  const copies = tabs.toArray().map((tab, index) => ({ ...records[index], left: offsetOf(tab) }));
  tabs.attr('left', (index) => copies[index].left);
  row
    .off('.vektab')
    .on('keydown.vektab', '.vektab', step)
    .on('click.vektab', '.vektab', function (this: HTMLElement) {
      const index = tabs.index(this);
      const pane = panes.children().eq(index);
      const isNew = !this.classList.contains('active');
      $(this).add(pane).addClass('active').siblings().removeClass('active');
      row.addClass('current');
      reveal(this, strip);
      const told = [this, pane[0], copies[index]] as const;
      options.onTabClick?.call(this, ...told);
      if (isNew) options.onTabSelected?.call(this, ...told);
      announceChoice();
      return false;
    });

  if (options.onInit) options.onInit.call(tabs, tabs);
  else (tabs.is('.active') ? tabs.filter('.active') : tabs.first()).trigger('click');
  return this;
};
