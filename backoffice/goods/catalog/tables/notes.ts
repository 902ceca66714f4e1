/*
 * Defines the tables for highlights and reviews, with the items and labels they refer to, and
 * fills them with generated notes. `write` makes the fields that every note has and calls `more`
 * for those of one kind. The highlights read `highlightItems` and the reviews read `reviewLabels`,
 * so the ids there must match.
 */
import { type Database, tables } from '../../../server/database';
import { day } from '../../../server/days';
import { type Random, random } from '../../../server/random';
import type { Named, StyleColor } from '../../tables/goods';

/** What a user has written about a style in one colour. The version of the style doesn't matter. */
export interface Note {
  id: string;
  styleId: string;
  colorId: string;
  userId: string;
  createdAt: string;
  /** Ids of the users who have praised the note. */
  praisedBy: string[];
}

interface Highlight extends Note {
  /**
   * Pairs rather than an object; an item without a text is simply absent.
   */
  texts: [itemId: string, text: string][];
  pictures: string[];
}

interface Review extends Note {
  /** 1 to 5. */
  score: number;
  text: string;
  labelIds: string[];
}

declare module '../../../server/database' {
  interface Database {
    highlightItems: (Named & { isRequired: boolean })[];
    reviewLabels: Named[];
    highlights: Highlight[];
    reviews: Review[];
  }
}

/**
 * One group for each highlight item, in the same order, because they are matched by position.
 */
const highlightTexts = [
  ['手感细腻，贴身穿也不扎', '垂感好，坐久了不容易皱', '透气，店里穿一天也不闷'],
  ['线条利落，很显精神', '大小标准，按平时的尺码拿就行', '对身材包容度高'],
  ['配浅色下装最出效果', '加一条围巾，连带率很高', '和本季的基础款都能搭'],
];
/**
 * The position of an opinion also selects its score below, so both lists must stay in step.
 */
const opinions = [
  '偏大半码，建议顾客先试',
  '实物比图片深一点，要提前说明',
  '老顾客很喜欢，试穿后成交率高',
  '做工不错，这周已经补过一次货',
];

/** Makes up to `most` notes on each style colour, and none on some. */
function write<T>(db: Database, firstId: number, most: number, more: (chance: Random, goods: StyleColor) => T): (Note & T)[] {
  const chance = random(`notes${firstId}`);
  // The same group of at most 16 supplies both the writers and those who praise.
  const staff = db.users.filter(({ type, hasLeft }) => type === '2' && !hasLeft).slice(0, 16);
  let id = firstId;
  // Every seventh style colour gets no notes. Hours and minutes are drawn from 10 upwards, so they
  // have two digits and `createdAt` sorts correctly as text.
  return db.styleColors.flatMap((goods, at) =>
    Array.from({ length: at % 7 === 6 ? 0 : chance.between(1, most) }, () => ({
      id: String(++id),
      styleId: goods.styleId,
      colorId: goods.colorId,
      userId: chance.pick(staff).id,
      createdAt: `${day(-chance.between(1, 60))} ${chance.between(10, 21)}:${chance.between(10, 59)}:00`,
      praisedBy: staff.filter(() => chance.chance(0.2)).map((user) => user.id),
      ...more(chance, goods),
    })),
  );
}

tables({
  // Ids run from 11 to 13, and just the first item is required.
  highlightItems: () => ['面料', '版型', '搭配'].map((name, at) => ({ id: String(11 + at), name, isRequired: at === 0 })),

  reviewLabels: () =>
    ['版型好', '面料舒适', '颜色正', '百搭', '性价比高', '尺码不准'].map((name, at) => ({ id: String(21 + at), name })),

  highlights: (db) =>
    write(db, 410000, 3, (chance, { picture }) => ({
      texts: db.highlightItems
        .map(({ id }, at): [string, string] => [id, chance.pick(highlightTexts[at])])
        .slice(0, chance.between(1, 3)),
      pictures: chance.chance(0.4) ? [picture] : [],
    })),

  reviews: (db) =>
    write(db, 420000, 5, (chance) => {
      // One draw keeps text, score and labels consistent. Mood 0 gives score 3 and label 26, the
      // last one (21 + 5); the other moods give 4 or 5 and draw from the first five labels.
      const mood = chance.between(0, opinions.length - 1);
      return {
        score: [3, 4, 5, 5][mood],
        text: chance.chance(0.85) ? opinions[mood] : '',
        labelIds: mood ? db.reviewLabels.slice(0, -1).flatMap(({ id }) => (chance.chance(0.35) ? id : [])) : ['26'],
      };
    }),
});
