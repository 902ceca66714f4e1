// Says whose the records are that the keys of circles and photo shows name.
import { keysWith } from '../server/rights';

const toAll = 'anybody: the stores show each other what they do';

export const keysOf = keysWith({
  id: toAll,
  plan_id: toAll,
  collocation_id: toAll,
  display_id: toAll,
  scheme_id: toAll,
  display_items_id: toAll,
  photoshow_id: toAll,
  photoshowId: toAll,
  content_id: toAll,
  depotIdArray: toAll,
  open_id: 'anybody: only what came from the caller is told of a reader',
  company_id: 'anybody: all companies have the same brands',
});
