/*
 * Registers the services that list, open, log and delete photo shows. The two list services each
 * build a test for the wanted shows from the request, filter the table with it and pass the result
 * to answer, which sorts a copy and returns one page of rows. The others find a single show by its
 * id. Ownership is decided by the signed-in user, not by a user id in the request.
 */
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import { detailRow, listedRow } from '../rows';
import type { PhotoShow } from '../tables/photoShows';
import { keysOf } from '../../whose';

/**
 * Goes from the show to its author and on to the author's store; undefined if either is missing.
 */
const storeOf = ({ db }: Ask, { userId }: PhotoShow) => byId(db.stores, byId(db.users, userId)?.storeId ?? '');

/** A page of the found photo shows, the newest first. */
const answer = (ask: Ask, found: PhotoShow[]) =>
  pageOf(
    ask,
    [...found].sort((a, b) => b.createdAt.localeCompare(a.createdAt)),
    (show) => listedRow(ask.db, show),
  );

/** `filter_type` 4 says that stores or cities were chosen. Otherwise the search goes through all stores. */
function isInChosenStores(ask: Ask): (show: PhotoShow) => boolean {
  const [cities, ids]: string[][] = [ask.json('cityCodeArray') ?? [], ask.json('depotIdArray') ?? []];
  // With type 4 but both lists empty nothing counts as chosen, and the search falls back to
  // checkName or, without that, to every show.
  const isChosen = ask.text('filter_type') === '4' && cities.length + ids.length > 0;
  if (!isChosen && !ask.text('checkName')) return () => true;
  return (show) => {
    const store = storeOf(ask, show);
    // Once a filter applies, shows by authors without a store drop out, since there is no city or
    // name to compare.
    if (!store) return false;
    return isChosen ? cities.includes(store.cityCode) || ids.includes(store.id) : ask.matches(store.name, store.code);
  };
}

const listed = 'pageindex pagesize type checkName filter_type depot_state cityCodeArray depotIdArray user_id';

service(
  'com.kelo.app.service.comment.QueryVQ_PhotoShowKAVService',
  { form: 'invoke', ...keysOf(listed, `${listed} isBoss=1`, `${listed} isBoss=0 depot_id`), search: 'checkName' },
  (ask) => {
    // "1" keeps the official shows, "2" the user's own, and another value keeps them all.
    const type = ask.text('type');
    const isWanted = isInChosenStores(ask);
    return answer(
      ask,
      ask.db.photoShows.filter(
        (show) => isWanted(show) && (type === '1' ? show.official : type !== '2' || show.userId === ask.user.id),
      ),
    );
  },
);

service(
  'keloBrelService.service.photoshow.QueryPhotoShowWithProService',
  { form: 'invoke', keys: 'pageindex pagesize type user_id depot_id stycolver_id' },
  (ask) => {
    const [type, styleColorId] = [ask.text('type'), ask.text('stycolver_id')];
    // The types differ from those of the service above: here "1" means shows by authors of the
    // given store, "2" the official ones, and the rest the user's own.
    const isWanted = (show: PhotoShow) =>
      type === '1' ? storeOf(ask, show)?.id === ask.text('depot_id') : type === '2' ? show.official : show.userId === ask.user.id;
    // Without a style colour in the request, a show must still be linked to at least one.
    const isOf = ({ styleColorIds: ids }: PhotoShow) => (styleColorId ? ids.includes(styleColorId) : ids.length > 0);
    return answer(
      ask,
      ask.db.photoShows.filter((show) => isOf(show) && isWanted(show)),
    );
  },
);

service(
  'com.kelo.app.service.photoshow.QueryPhotoShowDetailService',
  { form: 'invoke', ...keysOf('photoshow_id') },
  ({ db, text }) => {
    const show = byId(db.photoShows, text('photoshow_id'));
    // An unknown id gives an empty object here, while the log and delete services refuse it.
    return show ? detailRow(db, show) : {};
  },
);

service(
  'com.kelo.app.service.photoshow.SavePhotoShowLogService',
  { form: 'invoke', ...keysOf('source=1 photoshowId type content_type operator') },
  ({ db, user, text }) => {
    if (!byId(db.photoShows, text('photoshowId'))) throw new Refusal('美照不存在或已删除');
    db.photoShowLogs.push({ photoShowId: text('photoshowId'), kind: text('type'), userId: user.id, at: now() });
  },
);

service(
  'keloBrelService.service.photoShow.DeletePCPhotoShowStatusService',
  { form: 'invoke', ...keysOf('photoshowId source=1') },
  ({ db, user, text }) => {
    const show = byId(db.photoShows, text('photoshowId'));
    if (!show) throw new Refusal('美照不存在或已删除');
    if (show.userId !== user.id) throw new Refusal('只能删除自己发布的美照');
    // Only the show itself goes. Its logs and comments stay in their tables, so code that starts
    // from them must expect a show that can't be found, as the list of shared contents does.
    db.photoShows = db.photoShows.filter((one) => one !== show);
  },
);
