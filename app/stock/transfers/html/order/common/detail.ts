import { definePage } from 'core';
import { text } from 'kit';
import { kinds } from '../../../_kinds';
import { showBill } from '../../../_viewer';

/** Shows any kind of stock bill for reading only. The parameter `tmpl` names the kind. */
export const page = definePage({
  ready() {
    const kind = text(device.page.params, 'tmpl');
    if (kind) showBill(Object.hasOwn(kinds, kind) ? kinds[kind] : undefined);
  },
});
