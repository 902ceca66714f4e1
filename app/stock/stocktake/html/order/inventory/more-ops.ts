import { definePage, type ServerRecord } from 'core';
import { draw, flag, PopUp, rowsOf } from 'kit';

/** The sheet of what can be done with a stock-take. It answers the code of the operation. */
export const page = definePage({
  ready() {
    PopUp.open();
    draw('.entries', 'entry', rowsOf(device.page.params.btns), (entry) => ({ look: flag(entry, 'disabled') ? 'disabled' : '' }));
  },

  choose(entry: ServerRecord) {
    if (!flag(entry, 'disabled')) PopUp.answer(entry.index);
  },

  cancel: PopUp.close,
  leave: PopUp.leave,
});
