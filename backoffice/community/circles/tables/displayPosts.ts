import { sceneOf } from '../../../files/pictures/places';
import { managersOf, staffOf } from '../../../stores/staff';
import { tables } from '../../../server/database';
import { day } from '../../../server/days';
import { random } from '../../../server/random';
import type { Post } from '../ratings';
import { mondayOf, weekNumber } from '../weeks';

/** What head office wants the shops to display in one week. */
export interface DisplayScheme {
  id: string;
  name: string;
  monday: string;
  remark: string;
  storeIds: string[];
  /** A place keeps its id from week to week. */
  items: { id: string; name: string; samples: string[] }[];
}

/** A store's post of how it has carried out a scheme. */
export interface DisplayPost extends Post {
  schemeId: string;
  photos: { id: string; itemId: string; paths: string[] }[];
}

declare module '../../../server/database' {
  interface Database {
    displaySchemes: DisplayScheme[];
    displayPosts: DisplayPost[];
  }
}

const places = ['橱窗', '入口展台', '中岛', '收银台', '配饰墙'];
const themes = [
  '大地色通勤',
  '周末出游',
  '牛仔专区',
  '会员礼遇',
  '轻盈针织',
  '经典黑白',
  '当季主推',
  '亲子家庭',
  '学院风',
  '度假系列',
  '新品预告',
];
const remarks = ['主推款放在视线高度，价签朝外。', '同色系由浅到深，每杆不超过十二件。', '道具须齐全，更换后当天晒图。'];
const texts = [
  '本周陈列已按方案完成，进店率明显提高。',
  '换上新道具后顾客都来拍照，欢迎各店指导。',
  '主推款放在入口，今天试穿的人多了不少。',
  '灯光重新调过，颜色更准了。',
  '全员一起动手，两小时完成。',
];
/** The weeks of the demo schemes, counted from the current one. Week -4 has no scheme, and next week's can't be shown yet. */
const weeks = [-10, -9, -8, -7, -6, -5, -3, -2, -1, 0, 1];

const picture = (name: string) => `DepotDisplay/Original/${name}.svg`;

tables({
  displaySchemes(db) {
    const storeIds = db.stores.filter(({ kind }) => kind === 'store').map(({ id }) => id);
    return weeks.map((week, at) => {
      const monday = mondayOf(day(week * 7));
      return {
        id: String(79001 + at),
        name: `${themes[at]!}陈列方案`,
        monday,
        remark: remarks[at % remarks.length]!,
        storeIds,
        // The shop window belongs to every scheme; the second place has two samples.
        items: [0, 1 + (at % 4), 1 + ((at + 1) % 4)].map((place, nth) => ({
          id: String(79101 + place),
          name: places[place]!,
          samples: Array.from({ length: nth === 1 ? 2 : 1 }, (_, sample) =>
            picture(`scheme-${weekNumber(monday)}-${sceneOf(places[place]!)}-${sample}`),
          ),
        })),
      };
    });
  },

  displayPosts(db) {
    const chance = random('displayPosts');
    const posts = db.displaySchemes.flatMap((scheme, at) =>
      scheme.storeIds
        .filter((_, place) => (place + at) % 2 === 0)
        .map((storeId, nth): DisplayPost => {
          const id = String(79301 + at * 20 + nth);
          // In the demo store the first clerk writes the posts, so that the tab 我的 isn't empty.
          const authors = [...managersOf(db, storeId), ...staffOf(db, storeId)];
          const author = storeId === '101' ? db.users.find(({ code }) => code === 'clerk')! : chance.pick(authors);
          return {
            id,
            schemeId: scheme.id,
            storeId,
            userId: author.id,
            text: chance.pick(texts),
            createdAt: `${day(weeks[at]! * 7 - ((new Date().getDay() + 6) % 7) + chance.between(0, 5))} ${chance.between(10, 19)}:${chance.between(10, 59)}:00`,
            photos: scheme.items.slice(0, chance.between(1, 3)).map((item, place) => ({
              id: `${id}${place}`,
              itemId: item.id,
              paths: Array.from({ length: chance.between(1, 3) }, (_, photo) =>
                picture(`display-${id}-${sceneOf(item.name)}-${photo}`),
              ),
            })),
          };
        }),
    );
    return posts.filter(({ createdAt }) => createdAt < day());
  },
});
