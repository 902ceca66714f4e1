// What the staff have written about a style colour: highlights and reviews, a tab each.
import { $, Dates, html, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { draw, flag, list, type List, type Loaded, mediaGrid, mediaOf, number, rowsOf, save, stars, text } from 'kit';

const family = 'com.kelo.app.service_style.';

/**
 * Both kinds have the same shape, so most functions read the name, service or id field from `kind`
 * and need no branch of their own.
 */
const highlights = {
  name: '商品亮点',
  type: '0',
  idField: 'evaluate_id',
  list: `${family}QueryStyleEvaluateService`,
  praise: `${family}EvaluateThumbService`,
  remove: 'mira-service-mobile/api/mobile/style/delete/evaluate',
};
const reviews: typeof highlights = {
  name: '商品评价',
  type: '1',
  idField: 'comments_id',
  list: `${family}QueryStyleCommentService`,
  praise: `${family}CommentThumbService`,
  remove: 'mira-service-mobile/api/mobile/style/delete/comments',
};

/**
 * The chosen tab, read by the functions below at the time they run. Reviews are recognised by
 * identity with `reviews`, so a copy would not do.
 */
let kind = highlights;
/**
 * Set by `load`, which must have run before `praise` or `remove` can change the list.
 */
let shown: List<ServerRecord>;

const userId = () => String(VekApi.getLoginUser().USERID);

/** The server gives a highlight's texts by the names of their items, or as a list. */
function textsOf(note: ServerRecord): [name: string, text: unknown][] {
  // Both shapes end as pairs: {"面料": "软"} and [{"name": "面料", "content": "软"}] each give [["面料",
  // "软"]].
  const content = Vek.getJson(Vek.getVal(note, 'CONTENT_MAP', '1'));
  return Array.isArray(content) ? content.map((one) => [text(one, 'name'), text(one, 'content')]) : Object.entries(content);
}

function fieldsOf(note: ServerRecord): ServerRecord {
  // A date that can't be read is shown just as it was sent.
  const written = Dates.getDate(text(note, 'CRDATE'));
  return {
    date: written ? Dates.format(written, 'yyyy年M月d日') : text(note, 'CRDATE'),
    rating: kind === reviews ? stars(text(note, 'SCORE')) : '',
    hasText: text(note, 'content') !== '',
    texts: html`${textsOf(note).map(([name, content]) => html`<div class="fact"><span>${name}</span><b>${content}</b></div>`)}`,
    photos: mediaGrid(mediaOf(text(note, 'PIC_PATH'))),
    praiseState: flag(note, 'IS_THUMB') ? 'active icon-like-on' : 'icon-like',
    praises: number(note, 'THUMB_NUM'),
    mayDelete: text(note, 'user_id') === userId() || flag(note, 'IS_DEL'),
  };
}

function showSummary({ rows: [first], page }: Loaded<ServerRecord>): void {
  // An empty later page has no record to read from and must not overwrite the summary. An empty
  // first page is still drawn.
  if (kind !== reviews || (!first && page > 1)) return;
  // Average and labels are fields of the first record; nothing is computed from the rows.
  const average = number(first, 'avgscore');
  const labels = rowsOf(Vek.getVal(first, 'labellist', '1')).map(
    (label) => html`<i class="tag">${text(label, 'label_name')} ${text(label, 'num')}</i>`,
  );
  draw('.review-summary', 'summary', { average, rating: stars(average), labels: html`${labels}` });
}

/** Draws the tabs. `chosen` is called for the first at once, and at every tap. */
export function drawTabs(chosen: () => void): void {
  const kinds = [highlights, reviews];
  $('.tabs').createVekTab({
    borderBottom: true,
    tabs: kinds.map(({ name, type }) => ({ name, attr: { type } })),
    onTabClick(tab) {
      // The tab's position is the index into `kinds`, so the tabs must keep that order. `kind` is
      // set before `chosen` runs, so that a `load` in it uses the new tab.
      kind = kinds[$(tab).index()];
      chosen();
    },
  });
}

/** Starts the list of the chosen tab anew. */
export function load(goods: ServerRecord): void {
  const ids = { style_id: text(goods, 'STYLE_ID'), color_id: text(goods, 'COLOR_ID') };
  // Highlights draw no summary, so that of the reviews has to go here.
  $('.review-summary').empty();
  shown = list({
    service: kind.list,
    row: 'note',
    pageSize: 15,
    query: ({ page: pageindex, size: pagesize }) => ({ user_id: userId(), pageindex, pagesize, ...ids }),
    fields: fieldsOf,
    loaded: showSummary,
  });
}

export async function praise(note: ServerRecord): Promise<void> {
  // Read before the request, as it decides the type sent, the message on failure and the state
  // shown afterwards.
  const isPraised = flag(note, 'IS_THUMB');
  const saved = await save({
    service: kind.praise,
    params: { user_id: userId(), type: isPraised ? '0' : '1', [kind.idField]: text(note, kind.idField) },
    failed: isPraised ? '取消赞失败' : '添加赞失败',
    repeatable: true,
  });
  // The new count is taken from the reply, not worked out from the old one.
  if (saved) shown.update(note, { IS_THUMB: isPraised ? 0 : 1, THUMB_NUM: Vek.getFloatValue(saved.data) });
}

export async function remove(note: ServerRecord): Promise<void> {
  // Taken before the question, so that service, id field and wording stay those of the note's tab
  // even if `kind` changes meanwhile.
  const { name, idField, remove: service } = kind;
  if (!(await VekApiUI.confirmPop({ msg: `是否确定删除该${name}?`, sureText: '删除', cancelText: '取消' }))) return;
  if (await save({ service, params: { [idField]: text(note, idField) }, failed: '删除失败', repeatable: true })) shown.reload();
}
