/*
 * Fills a sheet with the sizes of one style so that quantities can be entered for a transfer. The
 * versions load first, the first one is selected as if it had been tapped, and its sizes follow.
 * The selected version is kept in the page itself, as the checked item and its record. The total
 * is counted from the boxes on screen.
 */
import { $, definePage, type ServerRecord } from 'core';
import { draw, failureBlock, PopUp, request, rowsOf, text } from 'kit';
import { styleName } from '../../../../shared/styleName';
import { finish } from '../../../../shared/changes';
import { piecesIn, showSizes, startSizes } from '../../../_sizes';

const { style_id, p0670_id, decimal } = device.page.params;
/**
 * A missing or unreadable parameter means whole pieces. The transfer's editor passes 0 or 2.
 */
const decimals = Number(decimal) || 0;
const ofStyle = { style_id, p0670_id };
const showName = styleName(style_id, ofStyle);

/** Fills in the quantities of one style of a transfer, version by version. */
export const page = definePage({
  ready() {
    PopUp.open(page.hide);
    startSizes('.sizes', { decimals: () => decimals, saved: page.onCompUterNum, readAnew: page.onShowSizeList });
    $('.style-id').text(style_id);
    page.getStyle();
  },

  getStyle() {
    showName();
    void page.getVersions();
  },

  async getVersions() {
    $('.sizes').empty().addClass('loading');
    const result = await request('B340', ofStyle);
    const versions = result.success ? rowsOf(result.data) : [];
    $('.sizes').removeClass('loading');
    if (!versions.length) {
      // An empty answer and a failed one share this block, with different messages and the same
      // retry.
      const msg = result.success ? '该款式没有版型' : result.msg;
      return void failureBlock('nodata failed', { msg }, page.getVersions).appendTo('.sizes');
    }
    draw('.versions', 'version', versions, (version) => ({ version: text(version, 'STYLEVER_NAME', 'STYLEVER_ID') }));
    $('.versions').toggleClass('dn', versions.length < 2);
    page.onItemClick(versions[0]!, $('.stylever-item')[0]);
  },

  onItemClick(_version: ServerRecord, item: HTMLElement) {
    // A second tap on the current version must not clear its sizes.
    if ($(item).is('.checked')) return;
    $(item).addClass('checked').siblings().removeClass('checked');
    $('.sizes').empty();
    $('.total').text('-');
    // Comes after the class has moved, because the sizes are asked for by the checked item's
    // record.
    page.onShowSizeList();
  },

  onShowSizeList() {
    const stylever_id = text($('.stylever-item.checked').data('record'), 'STYLEVER_ID');
    void showSizes($('.sizes')[0], { p0670_id, style_id, stylever_id, sell_code: 0 }, () => {
      showName();
      page.onCompUterNum();
    });
  },

  onCompUterNum: () => void $('.total').text(piecesIn('.sizes', decimals)),

  /** Closes the sheet once the last entry is saved, because the bill then loads anew. */
  async hide() {
    // While something is still unsaved the sheet stays open.
    if (!(await finish())) return;
    PopUp.answer(undefined);
  },

  leave: PopUp.leave,
});
