import $ from 'jquery';

export interface Tab {
  name?: string;
  icon?: string;
  /** Takes the icon's place while the tab is chosen. */
  iconActive?: string;
  /** The tab that is chosen at first. */
  isActive?: boolean;
  /** Attributes of the tab's element. */
  attr?: Record<string, string | number>;
  [field: string]: any;
}

type OnTab = (this: HTMLElement, tab: HTMLElement, pane: HTMLElement, record: Tab) => void;

export interface TabOptions {
  tabs: Tab[];
  borderBottom?: boolean | 1 | '1';
  /** Classes of the row; with "tab-bottom2" the tabs are as wide as their names instead of sharing the width. */
  classes?: string;
  /** Tabs have icons. */
  tabico?: boolean;
  onCreateTab?: (this: HTMLElement, tab: HTMLElement, record: Tab, index: number) => void;
  onCreateTabContent?: (this: HTMLElement, pane: HTMLElement, record: Tab) => void;
  /** Told every tap, also on the chosen tab. */
  onTabClick?: OnTab;
  onTabSelected?: OnTab;
  /** Takes the place of the first choice. */
  onInit?: (this: JQuery, tabs: JQuery) => void;
}

declare global {
  interface JQuery<TElement = HTMLElement> {
    /** Makes a tab strip with a pane a tab. Strip, tabs and panes that the markup already has are taken in their order. */
    createVekTab(options: TabOptions): this;
  }
}

function fill(tab: JQuery, record: Tab, hasIcon: boolean): void {
  if (!tab.has('.vektabname').length) tab.html('<div class="vektabname-con"><div class="vektabname"></div></div>');
  if (hasIcon && !tab.has('.vektabico').length) tab.prepend('<div class="vektabico">');
  tab.find('.vektabname').addClass('text-ov').text(record.name ?? '');
  const { icon = '', iconActive = icon } = record;
  tab.find('.vektabico').empty().append([icon, iconActive].map((name, state) => $('<i>').addClass(name).attr('data-state', state)));
  // Whatever has this attribute is also reached and pressed by keyboard.
  tab.attr({ tap: '', ...record.attr });
  // Built again, as with other counts in the names, a strip keeps its choice unless a record names another.
  if (record.isActive === true) tab.addClass('active').siblings().removeClass('active');
}

$.fn.createVekTab = function (this: JQuery, options: TabOptions) {
  const { tabs: records, classes = '', borderBottom, tabico } = options;
  if (!this.length || !Array.isArray(records)) return this;
  // A pane may hold a strip of its own.
  const own = (selector: string) => this.find(selector).not(this.find('.vektabcontent *')).first();

  let panes = own('.vektabcontents');
  if (!panes.length) panes = $('<div class="vektabcontents">').appendTo(this);
  let row = own('.vektabs');
  let strip = own('.vektabscon');
  if (!strip.length) strip = $('<div class="vektabscon">').insertBefore(row.length ? row : panes).append(row);
  if (!row.length) row = $('<div class="vektabs">').appendTo(strip);
  row.addClass(classes).toggleClass('tab-bottom', String(Number(borderBottom)) === '1');
  if (records.length && row.children('.vektab').length > records.length) row.empty();

  records.forEach((record, index) => {
    const isNewTab = !row.children('.vektab').eq(index).length;
    if (isNewTab) row.append('<div class="vektab">');
    const tab = row.children('.vektab').eq(index);
    fill(tab, record, tabico === true);
    if (isNewTab) options.onCreateTab?.call(tab[0], tab[0], record, index);
    if (panes.children().eq(index).length) return;
    const pane = $('<div class="vektabcontent">').appendTo(panes);
    options.onCreateTabContent?.call(pane[0], pane[0], record);
  });

  const tabs = row.children('.vektab');
  row.off('click.vektab').on('click.vektab', '.vektab', function () {
    const index = tabs.index(this);
    const pane = panes.children().eq(index);
    const isNew = !this.classList.contains('active');
    $(this).add(pane).addClass('active').siblings().removeClass('active');
    strip.scrollLeft(this.offsetLeft - (strip.width()! - this.offsetWidth) / 2);
    const told = [this, pane[0], records[index] ?? {}] as const;
    options.onTabClick?.call(this, ...told);
    if (isNew) options.onTabSelected?.call(this, ...told);
    return false;
  });

  if (options.onInit) options.onInit.call(tabs, tabs);
  else (tabs.is('.active') ? tabs.filter('.active') : tabs.first()).trigger('click');
  return this;
};
