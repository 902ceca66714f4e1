import { $, definePage, VekApiUI } from 'core';
import * as pieces from 'kit';

declare global {
  var kit: typeof pieces;
}
globalThis.kit = pieces;

/** Tests put the kit's pieces to work in this page. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('#text').html(pieces.richText(device.page.params.text));
  },

  open: () => void $('#text').text('tapped'),
});
