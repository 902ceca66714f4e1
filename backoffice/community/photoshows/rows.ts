/*
 * Turns a stored photo show into the rows that clients get: a short one for lists, with counts of
 * readings, shares and sales, and a fuller one for a single show, with its goods, comments and
 * praises. Both look up the author among the users and count from the logs at the time of the
 * call, so none of these numbers is stored with the show. The two rows spell their fields
 * differently, so a new field has to be added to each.
 */
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import type { PhotoShow } from './tables/photoShows';
import { talkAbout, talkRow } from './talk';

/**
 * Falls back to empty strings when the user isn't found, so a show or a comment can still be
 * listed without its author's record.
 */
const authorOf = (db: Database, userId: string) => {
  const user = byId(db.users, userId);
  return { createName: user?.name ?? '', userImg: user?.photo ?? '' };
};

const isLinked = ({ styleColorIds }: PhotoShow) => (styleColorIds.length ? '是' : '否');

/**
 * Counts log entries, not people: a user with three "2" entries for the show adds three.
 */
const logged = (db: Database, { id }: PhotoShow, wanted: string) =>
  db.photoShowLogs.filter(({ photoShowId, kind }) => photoShowId === id && kind === wanted).length;

/** A photo show as the lists show it. */
export const listedRow = (db: Database, show: PhotoShow) => ({
  PHOTOSHOW_ID: show.id,
  USER_ID: show.userId,
  ...authorOf(db, show.userId),
  CONTENT: show.text,
  CREATE_DATE: show.createdAt,
  PHOTOES: show.photos.map((IMG_URL) => ({ IMG_URL })),
  publishType: show.official ? '0' : '1',
  isReleClo: isLinked(show),
  readNum: logged(db, show, '2'),
  shareNum: logged(db, show, '3'),
  buyNum: db.deals.filter(({ photoShowId }) => photoShowId === show.id).length,
  ...talkRow(db, { targetKind: 'photoShow', targetId: show.id }),
});

function styleRow(db: Database, styleColorId: string) {
  // Unlike authorOf, this relies on the style colour, its style and its colour being there. If one
  // is missing, detailRow throws as a whole.
  const styleColor = byId(db.styleColors, styleColorId)!;
  return {
    stycolverId: styleColorId,
    styleName: byId(db.styles, styleColor.styleId)!.name,
    colorName: byId(db.colors, styleColor.colorId)!.name,
    imgUrl: styleColor.picture,
    jPrice: styleColor.tagPrice,
  };
}

/** A photo show as its own page shows it. */
export function detailRow(db: Database, show: PhotoShow) {
  const { praises, comments } = talkAbout(db, { targetKind: 'photoShow', targetId: show.id });
  const spoken = (userId: string) => {
    const { createName: userName, userImg } = authorOf(db, userId);
    return { userId, userName, userImg };
  };
  // Times are text with the date in the first ten characters and one space after it, so slice(0,
  // 10) gives the date and slice(11) the time, such as "09:35:00". A reply whose original comment
  // can't be found gets an empty reUserName.
  return {
    photoshowId: show.id,
    content: show.text,
    ...authorOf(db, show.userId),
    saleDate: show.createdAt.slice(0, 10),
    saleTime: show.createdAt.slice(11),
    photoes: show.photos.map((imgUrl) => ({ imgUrl })),
    productList: show.styleColorIds.map((id) => styleRow(db, id)),
    publishType: show.official ? '0' : '1',
    isReleClo: isLinked(show),
    shareNum: logged(db, show, '3'),
    commentList: comments.map(({ id, userId, text, createdAt, replyToId }) => ({
      commentId: id,
      ...spoken(userId),
      commentContent: text,
      type: replyToId ? '2' : '0',
      reUserName: replyToId ? spoken(byId(db.postComments, replyToId)?.userId ?? '').userName : '',
      commentDate: createdAt.slice(0, 10),
      commentTime: createdAt.slice(11),
    })),
    praiseList: praises.map(({ userId, createdAt }) => ({
      ...spoken(userId),
      praiseDate: createdAt.slice(0, 10),
      prasieTime: createdAt.slice(11),
    })),
  };
}
