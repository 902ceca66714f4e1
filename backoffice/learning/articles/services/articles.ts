/*
 * Answers the reading side of the articles: paged lists, one article in full, the sections and
 * groups to filter by, and counts of unread articles. Most services start from `published`, which
 * drops drafts and sorts the newest first, then narrow the result by type, section or group. Read
 * state isn't stored on the article but derived from the content logs, through `readBy` and
 * `countUnread` for the caller and `readersOf` for all users. Nothing here writes to the database,
 * so opening an article through these services doesn't mark it as read.
 */
import { byId } from '../../../server/lookup';
import { type Ask, Refusal, service } from '../../../server/service';
import { countUnread, readBy } from '../reading';
import type { Article } from '../tables/articles';
import { keysOf } from '../../whose';

const fashion = 'com.kelo.app.brelservice.fashion';
const sections = 'mira-service-mobile/api/mobile/fashion/query';
const legacy = 'Vek.Mobile.API.dll/Vek.Mobile.API';

/** The section type that a call names, as "SETCTION_ID2" or "2". */
const typeIn = ({ text }: Ask) => text('property_field').replace('SETCTION_ID', '');

/**
 * Both an empty id and "-2" mean that the call doesn't filter by this section or group.
 */
const isAny = (id: string) => id === '' || id === '-2';

/** The articles that staff may read, the newest first. */
const published = ({ db }: Ask): Article[] =>
  db.articles.filter((article) => article.published).sort((a, b) => b.createdAt.localeCompare(a.createdAt));

/**
 * Pages first, so the costly part, a scan of the content logs by `readersOf` for each row, runs
 * only for the rows that are returned. The caller's read set is built once for all of them.
 */
function rowsFor(ask: Ask, articles: Article[]) {
  const { data, total } = ask.page(articles);
  const read = readBy(ask.db, ask.user.id);
  return {
    total,
    data: data.map((article) => ({
      newId: article.id,
      newTitle: article.title,
      newAbstract: article.abstract,
      coverImg: article.cover,
      crDate: article.createdAt,
      crName: article.author,
      readCount: readersOf(ask, article),
      extensionList: [...new Set(article.files.map(({ path }) => path.split('.').at(-1)))],
      READSTATE: read.has(article.id) ? '1' : '0',
      READSTATEDESCRIBE: read.has(article.id) ? '已读' : '未读',
      url: article.url,
    })),
  };
}

/**
 * Counts log records, not distinct users. The "2" and "0" must match the kinds that `readBy` looks
 * for, or the count and the read state would disagree.
 */
const readersOf = ({ db }: Ask, { id }: Article) =>
  db.contentLogs.filter(({ targetKind, targetId, kind }) => targetKind === '2' && targetId === id && kind === '0').length;

/** When the call names neither section nor group, it asks for the display guides. */
service(
  `${fashion}.VQQueryFashionService`,
  {
    form: 'invoke',
    ...keysOf(
      'pageindex pagesize user_id isBoss depot_id querySearch type_id group_id?',
      'pageindex pagesize user_id isBoss depot_id querySearch group_id home_display',
      'pageindex pagesize user_id',
    ),
  },
  (ask) => {
    const [sectionId, groupId] = [ask.text('type_id'), ask.text('group_id')];
    // Only two empty ids ask for the guides, which are type "3". "-2" is not empty here: a call
    // with type_id "-2" and no group gets articles of all types, though `isAny` treats both values
    // alike further down.
    const isGuide = sectionId === '' && groupId === '';
    const found = published(ask).filter(
      (article) =>
        (isAny(sectionId) || article.sectionId === sectionId) &&
        (isAny(groupId) || article.groupId === groupId) &&
        (!isGuide || article.type === '3') &&
        (ask.text('home_display') !== '1' || article.onHome) &&
        ask.matches(article.title, article.abstract),
    );
    return rowsFor(ask, found);
  },
);

service(
  `${fashion}.VQQueryFashionAktuellService`,
  { form: 'invoke', keys: 'pageindex pagesize user_id isBoss depot_id querySearch property_field' },
  (ask) => {
    const found = published(ask).filter(({ type, title, abstract }) => type === typeIn(ask) && ask.matches(title, abstract));
    const { data, total } = rowsFor(ask, found);
    // RID numbers the returned rows from 1, after paging, so it is no lasting key for an article.
    return { total, data: data.map((row, at) => ({ RID: at + 1, ...row })) };
  },
);

// Notices are the articles of type "4". Unlike the rows from `rowsFor`, these carry the whole
// body, URI-encoded, so the reader must decode it, and they have no read state.
service(`${fashion}.VQQueryNoticeService`, { form: 'invoke', keys: 'user_id pageindex pagesize' }, (ask) => {
  const { data, total } = ask.page(published(ask).filter(({ type }) => type === '4'));
  return {
    total,
    data: data.map(({ id: newId, title: newTitle, author: crName, createdAt: crDate, body }) => ({
      newId,
      newTitle,
      crName,
      crDate,
      newContent: encodeURIComponent(body),
    })),
  };
});

service(`${fashion}.VQQueryFashionInfoContentService`, { form: 'invoke', ...keysOf('user_id? new_id') }, (ask) => {
  const { db, user, text } = ask;
  const article = byId(db.articles, text('new_id'));
  // A draft gets the same refusal as an unknown id, so knowing its id isn't enough to open it.
  if (!article?.published) throw new Refusal('文章不存在或已下架');
  // A reward counts as claimed once the user has a gold entry with reason "1006" that refers to
  // this article. With 5 gold and no such entry the flag is "1"; with the entry, or for an article
  // with 0 gold, it is "0". `rewardGoldNum` stays 5 even after the claim.
  const isClaimed = db.gold.some(({ userId, reason, refId }) => userId === user.id && reason === '1006' && refId === article.id);
  return {
    rewardFlag: article.gold && !isClaimed ? '1' : '0',
    data: {
      newId: article.id,
      newTitle: article.title,
      newAbstract: article.abstract,
      newContent: encodeURIComponent(article.body),
      coverImg: article.cover,
      crDate: article.createdAt,
      crName: article.author,
      readCount: readersOf(ask, article),
      attachList: article.files.map(({ id, title, path, size }) => ({
        attachId: id,
        attachTitle: title,
        attachUrl: encodeURIComponent(path),
        fsize: size,
        extension: path.split('.').at(-1),
      })),
      questionCount: db.noticeQuizzes.find(({ noticeId }) => noticeId === article.id)?.questions.length ?? 0,
      shareable: article.shareable ? '1' : '0',
      secret: article.secret ? '1' : '0',
      rewardGoldNum: article.gold,
    },
  };
});

/** The sections of a type; if the call names a group, only sections with articles of this group. */
service(`${sections}/fashionTypeByUser`, { form: 'microservice', ...keysOf('property_field group_id?') }, (ask) => {
  const groupId = ask.text('group_id');
  // Collects the section ids in use; the empty array makes `flatMap` drop articles of other
  // groups. Sections are then taken from the table in its own order, so one without a published
  // article doesn't appear.
  const used = new Set(
    published(ask).flatMap((article) => (isAny(groupId) || article.groupId === groupId ? article.sectionId : [])),
  );
  return ask.db.articleSections
    .filter(({ id, type }) => type === typeIn(ask) && used.has(id))
    .map(({ id, name, type }) => ({ section_id: id, section_name: name, property_field: `SETCTION_ID${type}` }));
});

// The mirror of the service above: it lists groups, narrowed by a section. Group 6111 gets the
// code "GROUP6111".
service(`${sections}/fashionGroupByUser`, { form: 'microservice', ...keysOf('property_field depot_id? type_id?') }, (ask) => {
  const sectionId = ask.text('type_id');
  const used = new Set(
    published(ask).flatMap((article) => (isAny(sectionId) || article.sectionId === sectionId ? article.groupId : [])),
  );
  return ask.db.articleGroups
    .filter(({ id, type }) => type === typeIn(ask) && used.has(id))
    .map(({ id, name }) => ({ group_id: id, group_name: name, group_code: `GROUP${id}` }));
});

// Lists every section of the type, even one without published articles, unlike
// `fashionTypeByUser`.
service('keloBrelService.service.fashion.QueryFashionDictNameListService', { form: 'invoke', keys: 'property_field' }, (ask) =>
  ask.db.articleSections
    .filter(({ type }) => type === typeIn(ask))
    .map(({ id, name }) => ({ section_id: id, section_name: name })),
);

// Compares the type as it is sent, so it must be the bare form such as "2"; the prefix that
// `typeIn` removes would match nothing here.
service(
  'keloBrelService.brelservice.QueryFashionGroupBySectionTypeService',
  { form: 'invoke', keys: 'section_type' },
  ({ db, text }) =>
    db.articleGroups
      .filter(({ type }) => type === text('section_type'))
      .map(({ id, name }) => ({ GROUP_ID: id, GROUP_NAME: name })),
);

const unread = (ask: Ask, articles: Article[], keyOf: (article: Article) => string) =>
  countUnread(ask.db, ask.user.id, articles, keyOf);

service(
  `${sections}/userFashionUnreadnum`,
  { form: 'microservice', ...keysOf('depot_id isBoss property_field group_id?') },
  (ask) => {
    const groupId = ask.text('group_id');
    const found = published(ask).filter(
      (article) => article.type === typeIn(ask) && (isAny(groupId) || article.groupId === groupId),
    );
    // Despite its name, `property_field` holds a section id in this answer, while in the call it
    // holds the type. With three articles in section 6021, two of them read, the row is 6021 and
    // 1. A section that is read completely stays in the list with 0; one without matching articles
    // is absent.
    return unread(ask, found, ({ sectionId }) => sectionId).map(([property_field, unreadnum]) => ({ property_field, unreadnum }));
  },
);

service(
  `${sections}/userFashionGroupUnreadnum`,
  { form: 'microservice', ...keysOf('depot_id? isBoss property_field type_id?') },
  (ask) => {
    const sectionId = ask.text('type_id');
    const found = published(ask).filter(
      (article) => article.type === typeIn(ask) && (isAny(sectionId) || article.sectionId === sectionId),
    );
    // The same count by group instead of section, with the filter the other way round.
    return unread(ask, found, ({ groupId }) => groupId).map(([group_id, unreadnum]) => ({ group_id, unreadnum }));
  },
);

// Counts by section id like `userFashionUnreadnum`, but can't be narrowed to a group.
service(
  'keloBrelService.service.fashion.QueryPropertyFieldUnreadNumService',
  { form: 'invoke', keys: 'depot_id isBoss property_field' },
  (ask) =>
    unread(
      ask,
      published(ask).filter(({ type }) => type === typeIn(ask)),
      ({ sectionId }) => sectionId,
    ).map(([property_field, unreadnum]) => ({ property_field, unreadnum })),
);

/** How many articles of each section type the user hasn't read, for the tiles of the home tab. */
service('keloBrelService.service.fashion.QueryFashionUnreadNumService', { form: 'invoke', keys: 'depot_id isBoss' }, (ask) =>
  unread(ask, published(ask), ({ type }) => type).map(([type, unreadnum]) => ({
    property_field: `SETCTION_ID${type}`,
    unreadnum,
  })),
);

service(`${legacy}/Mobile_Output_NewSection`, { form: 'invoke', keys: 'property_field' }, (ask) =>
  ask.db.articleSections
    .filter(({ type }) => type === typeIn(ask))
    .map(({ id, name, type }) => ({ DICT_ID: id, DICT_NAME: name, DICT_CODE: `SETCTION_ID${type}` })),
);

service(
  `${legacy}/Mobile_Output_FashionInfo`,
  { form: 'invoke', ...keysOf('pageindex pagesize department_id section_type new_status section_id') },
  (ask) => {
    // Both values must match exactly: `isAny` isn't used, so "-2" doesn't stand for all sections
    // here, and the type is expected without its prefix.
    const found = published(ask).filter(
      ({ type, sectionId }) => type === ask.text('section_type') && sectionId === ask.text('section_id'),
    );
    const { data, total } = ask.page(found, 0);
    return {
      total,
      data: data.map((article) => ({
        NEW_ID: article.id,
        NEW_TITLE: article.title,
        NEW_ABSTRACT: article.abstract,
        COVER_IMG: article.cover,
        CR_DATE: article.createdAt,
      })),
    };
  },
);
