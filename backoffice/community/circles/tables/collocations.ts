/*
 * Defines the plans, collocations and posts of the collocation circle and fills their tables with
 * demo data. The tables build on each other: plans lead to collocations, whose garments come from
 * the style tables, and the posts take their garments from the collocations and their authors from
 * the users. Filling the last two tables also writes files, since keepOutfit draws each picture
 * into db.files and the records keep just its path.
 */
import { tables } from '../../../server/database';
import { day } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { random } from '../../../server/random';
import { keepOutfit } from '../outfits';
import type { Post } from '../ratings';

/** A season for which head office recommends outfits. */
interface CollocationPlan {
  id: string;
  name: string;
  begin: string;
  end: string;
}

export interface Collocation {
  id: string;
  planId: string;
  name: string;
  text: string;
  picture: string;
  /**
   * `kind` is the part of the outfit, a key of `parts`, while `name` is the name of the style.
   */
  items: { id: string; name: string; kind: string; styleColorId: string }[];
}

export interface CollocationPost extends Post {
  /** Empty when the outfit follows no recommended collocation. */
  collocationId: string;
  paths: string[];
}

declare module '../../../server/database' {
  interface Database {
    collocationPlans: CollocationPlan[];
    collocations: Collocation[];
    collocationPosts: CollocationPost[];
  }
}

/** The parts of an outfit. Each part is one garment of these classes of styles. */
const parts = { 外套: ['FY', 'DY'], 上装: ['CS', 'ZZ', 'TX'], 下装: ['BQ', 'XK', 'NZ'], 配饰: ['BB', 'WJ', 'MZ'] };
const themes = ['通勤', '周末', '约会', '出游', '面试', '聚会', '校园', '居家'];
const ways = ['优选', '叠穿', '百搭', '轻装'];
const descriptions = ['外套敞开穿，露出内搭的层次。', '上短下长，显高又利落。', '用一件配饰提亮整套。'];
const texts = [
  '按方案搭了一套，顾客当场带走两件。',
  '换了条浅色裤子，更适合我们店的客群。',
  '小个子也能穿，欢迎大家打分。',
  '这套今天试穿率最高。',
  '配上围巾马上就不一样了。',
];

tables({
  // Only the first plan is running.
  collocationPlans: () => [
    { id: '7951', name: '当季核心搭配', begin: day(-20), end: day(40) },
    { id: '7952', name: '节日礼遇搭配', begin: day(-60), end: day(-21) },
    { id: '7953', name: '轻户外搭配', begin: day(-110), end: day(-61) },
  ],

  collocations(db) {
    const chance = random('collocations');
    const ofClasses = (codes: string[]) =>
      db.styleColors.filter(({ styleId }) => codes.includes(byId(db.styles, styleId)!.classCode));
    // The order of `parts` decides the layout of the picture, which has two tiles to a row:
    // outerwear and top above, bottoms and accessory below.
    const choices = Object.entries(parts).map(([kind, codes]) => ({ kind, choice: ofClasses(codes) }));
    // The first plan gets all eight themes and the others six each, which makes twenty
    // collocations.
    return db.collocationPlans.flatMap((plan, at) =>
      themes.slice(0, at ? 6 : 8).map((theme, nth) => {
        // Each plan has a block of ten ids: the first runs from 79601 to 79608, and the second
        // starts at 79611. More than ten themes would make the blocks overlap. A garment adds its
        // place, so the third one of 79601 is 796012.
        const id = String(79601 + at * 10 + nth);
        const items = choices.map(({ kind, choice }, place) => {
          const styleColor = chance.pick(choice);
          return {
            id: `${id}${place}`,
            name: byId(db.styles, styleColor.styleId)!.name,
            kind,
            styleColorId: styleColor.id,
          };
        });
        // The plan's position shifts the second half of the name, so a theme that returns in
        // another plan gets a different name.
        return {
          id,
          planId: plan.id,
          name: `${theme}${ways[(at + nth) % ways.length]!}`,
          text: descriptions[nth % descriptions.length]!,
          picture: keepOutfit(
            db,
            id,
            items.map(({ styleColorId }) => styleColorId),
          ),
          items,
        };
      }),
    );
  },

  collocationPosts(db) {
    const chance = random('collocationPosts');
    const staff = db.users.filter(({ type, enabled, hasLeft }) => type === '2' && enabled && !hasLeft);
    const me = db.users.find(({ code }) => code === 'clerk')!;
    return Array.from({ length: 36 }, (_, at) => {
      const id = String(79701 + at);
      // This gives the demo clerk at least four posts (3, 12, 21 and 30), so that the tab with the
      // caller's own posts has something to show.
      const author = at % 9 === 3 ? me : chance.pick(staff);
      // A collocation is picked even for every third post, which is saved as following none,
      // because its garments are still needed for the photos.
      const followed = chance.pick(db.collocations);
      const pieces = followed.items.map(({ styleColorId }) => styleColorId);
      // Posts run from yesterday back to 53 days ago, so higher ids are older here. Each photo
      // shows the same garments in a rotated order: photo 0 starts with the second garment, and
      // photo 3 is back at the original order.
      return {
        id,
        collocationId: at % 3 === 1 ? '' : followed.id,
        userId: author.id,
        storeId: author.storeId,
        text: chance.pick(texts),
        createdAt: `${day(-1 - Math.floor(at * 1.5))} ${chance.between(10, 19)}:${chance.between(10, 59)}:00`,
        paths: Array.from({ length: 1 + (at % 4) }, (_, photo) =>
          keepOutfit(db, `${id}-${photo}`, [...pieces.slice(photo + 1), ...pieces.slice(0, photo + 1)]),
        ),
      };
    });
  },
});
