/*
 * Serves what staff write about a style in one colour: highlights, with a text for each chosen
 * item, and reviews, with a score and labels. Both kinds share the fields of `Note`, so `asked`
 * selects them, `noteRow` shows them and `newNote` starts them in the same way. The loop at the
 * end registers praising and deleting once for each of the two tables.
 */
import { round } from '../../../reports/figures';
import { now } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { inCapitals } from '../../../server/spelling';
import { styleColorRow } from '../../rows';
import { askedStyleColor } from '../rows';
import type { Note } from '../tables/notes';

const family = 'com.kelo.app.service_style.';
const listKeys = 'user_id pageindex pagesize style_id color_id';

/** The notes on the style colour that the call names, the newest first. */
const asked = <T extends Note>({ text }: Ask, notes: T[]) =>
  notes
    .filter(({ styleId, colorId }) => styleId === text('style_id') && colorId === text('color_id'))
    .reverse()
    .sort((a, b) => b.createdAt.localeCompare(a.createdAt));

/**
 * `IS_THUMB` depends on who is calling. If the author can't be found, the row stays and only the
 * author's details are undefined.
 */
function noteRow({ db, user }: Ask, note: Note) {
  const author = byId(db.users, note.userId);
  return {
    USER_ID: note.userId,
    USER_NAME: author?.name,
    USER_IMG: author?.photo,
    DEPARTMENT_NAME: byId(db.stores, author?.storeId ?? '')?.name,
    CRDATE: note.createdAt,
    IS_DEL: '0',
    IS_THUMB: note.praisedBy.includes(user.id) ? 1 : 0,
    THUMB_NUM: note.praisedBy.length,
  };
}

/**
 * The writer is the user making the call; the `user_id` key is not read. A style and colour that
 * don't occur together are refused.
 */
function newNote({ db, user, text }: Ask): Note {
  const [styleId, colorId] = [text('style_id'), text('color_id')];
  if (!db.styleColors.some((one) => one.styleId === styleId && one.colorId === colorId)) throw new Refusal('没有找到该商品');
  return { id: db.newId(), styleId, colorId, userId: user.id, createdAt: now(), praisedBy: [] };
}

// `asked` reverses the notes before its stable sort, so of two with the same `createdAt` the one
// added later comes first. The `!` on the item relies on the check made when a highlight is added.
service(`${family}QueryStyleEvaluateService`, { form: 'invoke', keys: listKeys }, (ask) =>
  ask.page(
    asked(ask, ask.db.highlights).map((note) => ({
      ...noteRow(ask, note),
      EVALUATE_ID: note.id,
      CONTENT_MAP: Object.fromEntries(note.texts.map(([id, text]) => [byId(ask.db.highlightItems, id)!.name, text])),
      PIC_PATH: note.pictures,
    })),
  ),
);

service(`${family}QueryStyleCommentService`, { form: 'invoke', keys: listKeys }, (ask) => {
  const reviews = asked(ask, ask.db.reviews);
  const page = ask.page(
    reviews.map((note) => ({ ...noteRow(ask, note), COMMENTS_ID: note.id, SCORE: note.score, CONTENT: note.text })),
  );
  // Counted over all reviews of the style colour, not just the page; labels that nobody chose are
  // dropped.
  const labellist = ask.db.reviewLabels
    .map(({ id, name }) => ({ LABEL_ID: id, LABEL_NAME: name, NUM: reviews.filter((one) => one.labelIds.includes(id)).length }))
    .filter(({ NUM }) => NUM);
  // Without reviews this divides 0 by 0, but the page is then empty too and the result goes
  // unused.
  const avgscore = round(reviews.reduce((sum, { score }) => sum + score, 0) / reviews.length);
  // The summary travels on the first row of whichever page is asked for, so an empty page carries
  // none.
  if (page.data.length) Object.assign(page.data[0], { avgscore, labellist });
  return page;
});

const headRow = (ask: Ask) => inCapitals(styleColorRow(ask.db, askedStyleColor(ask), ask.user));

service(`${family}ShowStyleClothingAndItemService2`, { form: 'invoke', keys: 'stycolver_id' }, (ask) => ({
  ...headRow(ask),
  items_list: ask.db.highlightItems.map(({ id, name, isRequired }) => ({
    item_id: id,
    item_name: name,
    ismust: isRequired ? '1' : '0',
  })),
}));

service(`${family}ShowStyleClothingService`, { form: 'invoke', keys: 'stycolver_id' }, (ask) => ({
  ...headRow(ask),
  content_list: ask.db.reviewLabels.map(({ id, name }) => ({ label_id: id, label_name: name })),
}));

service(`${family}AddStyleEvaluateService`, { form: 'invoke', keys: 'user_id style_id color_id content_Array img?' }, (ask) => {
  const texts: [string, string][] = ask.json('content_Array') ?? [];
  // Checked before anything is stored, because the query above looks up every item's name without
  // allowing for a missing one.
  if (texts.some(([id]) => !byId(ask.db.highlightItems, id))) throw new Refusal('亮点项目不存在');
  ask.db.highlights.push({ ...newNote(ask), texts, pictures: ask.list('img') });
});

service(
  `${family}AddClothingCommentService`,
  {
    form: 'invoke',
    keys: 'user_id style_id color_id score content label_id',
    whose: { label_id: 'anybody: all stores have the same labels' },
  },
  (ask) => {
    const score = ask.number('score');
    if (score < 1 || score > 5) throw new Refusal('评分应在1到5之间');
    // `newNote` runs before the push, so if it refuses, the table stays unchanged.
    ask.db.reviews.push({ ...newNote(ask), score, text: ask.text('content'), labelIds: ask.list('label_id') });
  },
);

// `as const` keeps the table names as literal types, which `db[table]` needs.
for (const [table, key, praise, path] of [
  ['highlights', 'evaluate_id', 'EvaluateThumbService', 'evaluate'],
  ['reviews', 'comments_id', 'CommentThumbService', 'comments'],
] as const) {
  // Returns the array along with the note because deleting has to splice it.
  const find = ({ db, text }: Ask) => {
    const notes: Note[] = db[table];
    const note = byId(notes, text(key));
    if (!note) throw new Refusal('该内容已被删除');
    return { notes, note };
  };

  service(
    family + praise,
    { form: 'invoke', keys: `user_id type ${key}`, whose: { [key]: 'anybody: the whole company reads and praises it' } },
    (ask) => {
      const { note } = find(ask);
      // Taking the user out first means that repeated praise counts once. With praise from a and
      // b, b sending type 1 leaves 2; any other type withdraws it and leaves 1.
      note.praisedBy = note.praisedBy.filter((id) => id !== ask.user.id);
      if (ask.text('type') === '1') note.praisedBy.push(ask.user.id);
      return note.praisedBy.length;
    },
  );

  service(
    `mira-service-mobile/api/mobile/style/delete/${path}`,
    { form: 'microservice', keys: key, whose: { [key]: 'anybody: only its writer takes it back' } },
    (ask) => {
      const { notes, note } = find(ask);
      // Anybody may name a note here, so this comparison is what limits deletion to the writer.
      if (note.userId !== ask.user.id) throw new Refusal('只能删除自己发表的内容');
      notes.splice(notes.indexOf(note), 1);
    },
  );
}
