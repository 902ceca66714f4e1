/*
 * Serves the circle in which stores show how they have carried out head office's weekly display
 * schemes. The app asks which weeks have a scheme for a store, loads the scheme of one week, and
 * posts photos for the places that the scheme names. All three calls share isOpen, so a scheme
 * that is listed as not yet open can be neither loaded nor posted. The feed joins each post with
 * its scheme again, to put the store's photos beside the samples.
 */
import { workplacesOf } from '../../../home/workplaces';
import { day, now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import { commentCount, postRow, postsFor, rate } from '../ratings';
import type { DisplayPost, DisplayScheme } from '../tables/displayPosts';
import { mondayOf, weekNumber } from '../weeks';
import { keysOf } from '../../whose';

const circle = 'keloBrelService.service.comment';
const form = 'invoke';

const schemesOf = ({ db }: Ask, storeId: string): DisplayScheme[] =>
  db.displaySchemes.filter(({ storeIds }) => storeIds.includes(storeId));

/** A scheme can be shown from the Monday of its week on. */
const isOpen = ({ monday }: DisplayScheme) => monday <= day();

/**
 * Both lookups rely on what the insert call has checked: the scheme exists, and each photo names
 * one of its places. Removing a scheme or a place that posts refer to would make this fail. A
 * place with two samples gives two rows in imglist.
 */
function displayRow({ db }: Ask, post: DisplayPost) {
  const { items } = byId(db.displaySchemes, post.schemeId)!;
  return {
    ...postRow(db, post),
    clist: post.photos.map(({ id, itemId, paths }) => ({
      id,
      display_id: post.id,
      display_items_id: itemId,
      img: paths.join(),
      name: items.find((item) => item.id === itemId)!.name,
    })),
    imglist: items.flatMap(({ id, name, samples }) =>
      samples.map((img) => ({ display_items_id: id, img, name, type_name: name })),
    ),
  };
}

service(`${circle}.DisplayQueryService`, { form, keys: 'pageindex pagesize department_id user_id type' }, (ask) => {
  // The best posts here are those with the most comments. Stars don't affect the order, unlike in
  // the collocation circle.
  const found = postsFor(ask, ask.db.displayPosts, (post) => commentCount(ask.db, post));
  return pageOf(ask, found, (post) => displayRow(ask, post), 0);
});

service(`${circle}.DisPlayCommentInsertService`, { form, ...keysOf('user_id display_id content score') }, (ask) =>
  rate(ask, byId(ask.db.displayPosts, ask.text('display_id'))),
);

service(`${circle}.DisPlayaddByQueryService`, { form, keys: 'user_id depot_id time' }, (ask) => {
  // Any day of the week will do: a Wednesday is moved back two days to its Monday, which is what
  // schemes are stored under.
  const monday = mondayOf(ask.text('time'));
  const scheme = schemesOf(ask, ask.text('depot_id')).find((one) => one.monday === monday && isOpen(one));
  if (!scheme) return null;
  return {
    id: scheme.id,
    scheme_name: scheme.name,
    week: `${monday.slice(0, 4)}年第${weekNumber(monday)}周`,
    remark: scheme.remark,
    item_list: scheme.items.map(({ id, name, samples }) => ({ id, type_name: name, imglist: samples.map((img) => ({ img })) })),
  };
});

/** `type` 1: there is a scheme for the week, but it can't be shown yet. */
service(`${circle}.DisPlayWeekQueryService`, { form, keys: 'user_id depot_id time' }, (ask) =>
  schemesOf(ask, ask.text('depot_id'))
    .filter(({ monday }) => monday.startsWith(ask.text('time').slice(0, 4)))
    .map((scheme) => ({ week: weekNumber(scheme.monday), type: isOpen(scheme) ? 0 : 1 })),
);

service(
  `${circle}.DisplayInsertService`,
  { form, ...keysOf('user_id content scheme_id data{ display_items_id img }') },
  (ask) => {
    const { db, user, text } = ask;
    const scheme = byId(db.displaySchemes, text('scheme_id'));
    // The call names no store, so the caller's first store with this scheme counts.
    const storeId = workplacesOf(db, user).find(({ id }) => scheme?.storeIds.includes(id))?.id;
    // The order of the tests matters: isOpen reads the scheme's Monday, so a missing scheme has to
    // be ruled out first.
    if (!scheme || !storeId || !isOpen(scheme)) throw new Refusal('陈列方案不存在或未开始');
    if (!text('content').trim()) throw new Refusal('内容不能为空');
    const id = db.newId();
    // Place ids are strings in the schemes and are compared strictly, so an id that arrives as a
    // JSON number has to be converted.
    const photos = (ask.json('data') as { display_items_id: string; img: string }[]).map(({ display_items_id, img }) => ({
      id: db.newId(),
      itemId: String(display_items_id),
      paths: img.split(',').filter(Boolean),
    }));
    // Each entry needs at least one path and a place of this scheme. The places needn't all be
    // covered.
    const isKnown = ({ itemId, paths }: (typeof photos)[0]) => paths.length && scheme.items.some((item) => item.id === itemId);
    // The test for an empty list is needed because `every` is true when there are no entries.
    if (!photos.length || !photos.every(isKnown)) throw new Refusal('效果图片与方案不符');
    db.displayPosts.push({
      id,
      schemeId: scheme.id,
      storeId,
      userId: user.id,
      text: text('content'),
      createdAt: now(),
      photos,
    });
  },
);
