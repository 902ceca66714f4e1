/*
 * Walks from the style's versions to the colours of the checked version and on to the sizes of the
 * checked colour, choosing the first entry at each step. Every step loads through `load`, which
 * empties the size area first and drops answers that a later choice has overtaken. The `checked`
 * class in the page holds the current choice, and later steps read it back from there. Saved
 * counts come back through `onCountSaved`, which corrects the sums without a new request.
 */
import { $, definePage, type ServerRecord, VekApiUI } from 'core';
import { draw, failureBlock, latest, number, PopUp, rowsOf, text } from 'kit';
import { whenLeft } from '../../../../shared/fields';
import { styleName } from '../../../../shared/styleName';
import { finish, read } from '../../../../shared/changes';
import { countsOf, showCounts, startCounts } from '../../../_counts';

/**
 * The page that opens this one passes the style's id as `code`.
 */
const { code: style_id, p0670_id } = device.page.params;
const ofStyle = { style_id, P0670_ID: p0670_id };
const showName = styleName(style_id, ofStyle);
const failed = '获取商品颜色尺码信息失败';

const chosen = (group: string): ServerRecord => $(`${group} .checked`).data('record');
/**
 * `chosen` relies on this: no more than one entry of a group is checked.
 */
const choose = (item: HTMLElement) => $(item).addClass('checked').siblings().removeClass('checked');

/** Counts of a former choice must not be drawn: they would be saved under the new one. */
const readLatest = latest(read);

/** Counts one style: the clerk chooses version and colour, and fills in the sizes. */
export const page = definePage({
  ready() {
    PopUp.open(page.hide);
    startCounts('.sizes', { p0670_id, saved: page.onCountSaved, readAnew: () => whenLeft('.sizes', page.onShowSizeList) });
    $('.style-id').text(style_id);
    showName();
    void page.getVersions();
  },

  /** Clears what belongs to the former choice, and loads the rows of the new one. Undefined when there are none to show. */
  async load(service: string, params: ServerRecord, retry: () => unknown): Promise<ServerRecord[] | undefined> {
    $('.sizes').empty().addClass('loading');
    const result = await readLatest(service, params);
    // A later request has taken over, so the loading mark stays for that one.
    if (!result) return undefined;
    $('.sizes').removeClass('loading');
    const rows = result.success ? rowsOf(result.data) : [];
    if (rows.length) {
      showName();
      return rows;
    }
    // A refusal and an answer without rows end alike: a block from which the same step can be
    // tried again.
    failureBlock('nodata failed', { msg: failed }, retry).appendTo('.sizes');
    return undefined;
  },

  async getVersions() {
    const versions = await page.load('B340', ofStyle, page.getVersions);
    if (!versions) return;
    draw('.versions', 'version', versions, (version) => ({ label: text(version, 'STYLEVER_NAME', 'STYLEVER_ID') }));
    // A single version leaves nothing to choose, but it is still checked below, because
    // `ofVersion` reads it from there.
    $('.versions').toggleClass('dn', versions.length < 2);
    page.onVersionClick(versions[0]!, $('.versions .vek-op')[0]!);
  },

  onVersionClick(_version: ServerRecord, item: HTMLElement) {
    if ($(item).is('.checked')) return;
    choose(item);
    void page.getColors();
  },

  async getColors() {
    $('.colors').empty();
    $('.total').text('-');
    const colors = await page.load('B576', page.ofVersion(), page.getColors);
    if (!colors) return;
    draw('.colors', 'color-choice', colors, (color) => {
      const name = text(color, 'COLOR_NAME');
      // '[01]Red' becomes 'Red'; a name without a bracket stays whole.
      return { label: name.split(']')[1] ?? name, count: number(color, 'NUMS') };
    });
    page.showTotal();
    page.onColorClick(colors[0]!, $('.colors .vek-op')[0]!);
  },

  ofVersion: () => ({ ...ofStyle, STYLEVER_ID: text(chosen('.versions'), 'STYLEVER_ID') }),

  onColorClick(_color: ServerRecord, item: HTMLElement) {
    if ($(item).is('.checked')) return;
    choose(item);
    void page.onShowSizeList();
  },

  async onShowSizeList() {
    const { service, params } = countsOf(style_id, page.ofVersion().STYLEVER_ID, p0670_id);
    const rows = await page.load(service, params, page.onShowSizeList);
    if (!rows) return;
    const color_id = text(chosen('.colors'), 'COLOR_ID');
    const color_name = $('.colors .checked').contents().first().text();
    // The request names only style and version, so the answer is narrowed to the checked colour
    // here.
    const sizes = rows.filter((row) => text(row, 'color_id') === color_id);
    $('.colors .checked .count').text(number(sizes[0], 'nums'));
    page.showTotal();
    // Saving a size reads these keys from its record, so they are merged over each row.
    const ids = { style_id, stylever_id: page.ofVersion().STYLEVER_ID, color_id, color_name };
    showCounts(
      $('.sizes')[0]!,
      sizes.map((size) => ({ ...size, ...ids })),
    );
  },

  showTotal() {
    const counts = $('.colors .count').toArray();
    $('.total').text(counts.reduce((sum, count) => sum + Number(count.textContent), 0));
  },

  /** Updates the colour's count. The clerk may have gone on to another colour meanwhile. */
  onCountSaved(sku: ServerRecord, change: number) {
    // The colour is found by the saved record, not by the check mark: a count raised from 4 to 7
    // adds 3 to its own colour.
    for (const color of $('.colors .vek-op').toArray()) {
      if (text($.data(color, 'record'), 'COLOR_ID') !== text(sku, 'color_id')) continue;
      const count = $(color).find('.count');
      count.text(Number(count.text()) + change);
      page.showTotal();
    }
  },

  /** Closes the sheet once the last entry is saved, because the bill then loads its lines anew. */
  async hide() {
    // After a failed save the sheet stays open, and the bill isn't told to refresh.
    if (!(await finish())) return;
    VekApiUI.sendEvent('onRefreshInventory');
    PopUp.close();
  },

  leave: PopUp.leave,
});
