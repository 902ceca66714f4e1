/*
 * Serves the circle in which store users post outfits and rate one another's. A new post can start
 * from the running plan: the app lists the plan's collocations with a mark for those already
 * shown, loads the garments of one and sends the finished post. None of these steps is required,
 * because the insert call checks its input itself. Posts are read back through postsFor, pageOf
 * and collocationRow, and comments go to the ratings table shared with the display circle. The id
 * in `none` travels both ways: rows send it for a post without a collocation, and the insert call
 * turns it back into an empty id.
 */
import { day, now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import { postRow, postsFor, rate, scoreOf } from '../ratings';
import type { Collocation, CollocationPost } from '../tables/collocations';
import { keysOf } from '../../whose';

const circle = 'keloBrelService.service.comment';
const plans = 'com.kelo.web.service.comment';
const form = 'invoke';
/** The id that stands for "no collocation". */
const none = '123456789';

/**
 * When the lookup finds no collocation, clist and dp_list are empty and the placeholder id is
 * sent, while addlist still carries the post's own photos.
 */
function collocationRow({ db }: Ask, post: CollocationPost) {
  const followed = byId(db.collocations, post.collocationId);
  const collocation_id = followed?.id ?? none;
  return {
    ...postRow(db, post),
    collocation_id,
    clist: followed
      ? [{ id: followed.id, collocation_id, img: followed.picture, name: followed.name, type_name: followed.name }]
      : [],
    dp_list: (followed?.items ?? []).map(({ id, name, kind, styleColorId }) => ({
      id,
      collocation_id,
      collocation_items_id: id,
      img: byId(db.styleColors, styleColorId)!.picture,
      name,
      type_name: kind,
    })),
    // The photos as the phone had sent them.
    addlist: [{ id: post.id, collocation_id, img: post.paths.map((path) => `${path},`).join(''), name: '' }],
  };
}

service(`${circle}.CollocationringQueryService`, { form, keys: 'pageindex pagesize user_id type' }, (ask) => {
  // The best posts are those with the highest average of stars, however few ratings there are: a
  // single 5 ranks above many ratings that average 4.8. Equal scores keep the newest first.
  const found = postsFor(ask, ask.db.collocationPosts, (post) => scoreOf(ask.db, post));
  return pageOf(ask, found, (post) => collocationRow(ask, post));
});

// Here collocation_id holds the id of a post, not of a collocation. An unknown id reaches rate as
// undefined and is refused there.
service(
  `${circle}.CollocationringCommentInsertService`,
  { form, ...keysOf('user_id collocation_id content score praise') },
  (ask) => rate(ask, byId(ask.db.collocationPosts, ask.text('collocation_id'))),
);

service(`${circle}.CollocationringaddQueryService`, { form, ...keysOf('id') }, ({ db }) => {
  // Days are compared as text and both ends count, so a plan still runs on its last day. If
  // several plans overlap, the first in the table is taken.
  const running = db.collocationPlans.find(({ begin, end }) => begin <= day() && end >= day());
  return running ? { id: running.id, name: running.name } : null;
});

/** Whether the collocation has been shown: "1" by the caller, "2" by a colleague of the same store, "0" by neither. */
function markOf({ db, user }: Ask, { id }: Collocation): string {
  // The store is the one saved with the post, so what the caller posted while belonging to another
  // store doesn't count here.
  const shown = db.collocationPosts.filter((post) => post.collocationId === id && post.storeId === user.storeId);
  if (shown.some(({ userId }) => userId === user.id)) return '1';
  return shown.length ? '2' : '0';
}

service(
  `${circle}.CollocationringPlanaddQueryService`,
  { form, ...keysOf('pageindex pagesize plan_id user_id content'), search: 'content' },
  (ask) => {
    const planId = ask.text('plan_id');
    // An empty plan_id searches the collocations of all plans. The names of the garments are
    // searched too, so a collocation can be found by one of its pieces.
    const found = ask.db.collocations.filter(
      (one) => (!planId || one.planId === planId) && ask.matches(one.name, one.text, ...one.items.map(({ name }) => name)),
    );
    return pageOf(ask, found, (one) => ({
      id: one.id,
      plan_id: one.planId,
      name: one.name,
      content: one.text,
      img: one.picture,
      type: markOf(ask, one),
    }));
  },
);

service(`${plans}.QueryColtrPlanService`, { form, keys: 'pageindex pagesize state=1 time=0 idOrName' }, (ask) =>
  pageOf(
    ask,
    ask.db.collocationPlans.filter(({ id, name }) => ask.matches(id, name)),
    ({ id, name }) => ({ ID: id, NAME: name }),
  ),
);

service(`${plans}.QueryColtrByIdService`, { form, ...keysOf('id') }, ({ db, text }) => {
  const collocation = byId(db.collocations, text('id'));
  if (!collocation) throw new Refusal('搭配不存在或已删除');
  return collocation.items.map(({ id, name, kind, styleColorId }) => ({
    id,
    name,
    type_name: kind,
    imglist: [{ img: byId(db.styleColors, styleColorId)!.picture }],
  }));
});

service(
  `${circle}.CollocationringInsertService`,
  { form, ...keysOf('user_id content collocation_id img') },
  ({ db, user, text }) => {
    const collocationId = text('collocation_id') === none ? '' : text('collocation_id');
    if (collocationId && !byId(db.collocations, collocationId)) throw new Refusal('搭配不存在或已删除');
    if (!text('content').trim()) throw new Refusal('内容不能为空');
    // The filter drops the empty piece after a trailing comma: "a,b," gives two paths. It also
    // matters for an empty text, which splits into one empty piece and would otherwise pass as one
    // photo.
    const paths = text('img').split(',').filter(Boolean);
    if (!paths.length || paths.length > 9) throw new Refusal('请上传一至九张效果图片');
    const { id: userId, storeId } = user;
    db.collocationPosts.push({
      id: db.newId(),
      collocationId,
      userId,
      storeId,
      text: text('content'),
      createdAt: now(),
      paths,
    });
  },
);
