// Transfers within a city are ordinary transfers. Only the calls that fill in their sizes have codes of their own.
import { stockOf } from '../../../goods/shelves';
import { byId } from '../../../server/lookup';
import { Refusal, service } from '../../../server/service';
import { colorRows, skuAsked } from '../../shared/matrix';
import { checkQuantity, lineFor, transferOf } from '../../transfers/moving';

/**
 * Writes quantities into the lines of an open transfer, either as a given number or as one piece
 * more, and shows by colour and size what the sending store has free of a style. Finding the line
 * and checking the number are left to the transfer code.
 */
const form = 'invokeOld';

service('B82Z', { form, keys: 'p0670_id color_id size_id style_id stylever_id sell_code clothing_id nums' }, (ask) => {
  lineFor(ask.db, transferOf(ask, 'open'), skuAsked(ask)?.id ?? '').quantity = checkQuantity(ask.number('nums'));
});

service('B82Y', { form, keys: 'p0670_id clothing_id nums=1' }, (ask) => {
  lineFor(ask.db, transferOf(ask, 'open'), ask.text('clothing_id')).quantity++;
});

service('B72H', { form, keys: 'style_id stylever_id set_department_id get_department_id' }, (ask) => {
  // The figures are the free stock of the store that the goods leave; the receiving store plays no
  // part in them.
  const store = byId(ask.db.stores, ask.text('set_department_id'));
  if (!store) throw new Refusal('发货店铺不存在');
  return colorRows(ask, (skuId) => stockOf(ask.db, store.id, skuId).free);
});
