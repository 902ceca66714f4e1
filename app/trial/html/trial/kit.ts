import { $, definePage, VekApiUI } from 'core';
import * as pieces from 'kit';

declare global {
  var kit: typeof pieces;
}
globalThis.kit = pieces;

/** A page in which tests use the parts of the kit. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('#text').html(pieces.richText(device.page.params.text));
  },

  open: () => void $('#text').text('tapped'),
});
