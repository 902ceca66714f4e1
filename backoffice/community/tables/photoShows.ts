/*
 * Defines the table of photo shows and fills it from the deals that name one. Each such deal gives
 * a show by its clerk, dated 09:35 on the day of the sale, so that the show comes from the same
 * day as the bill.
 */
import { tables } from '../../server/database';
import { byId } from '../../server/lookup';

/** Photos of dressed goods, which a clerk shares with her customers. */
export interface PhotoShow {
  id: string;
  userId: string;
  text: string;
  createdAt: string;
  photos: string[];
  styleColorIds: string[];
  official: boolean;
}

declare module '../../server/database' {
  interface Database {
    photoShows: PhotoShow[];
  }
}

const texts = [
  '今天刚到的新款，上身很显气质，通勤约会都合适。',
  '这一身顾客试了都说好，尺码不多了，喜欢的抓紧。',
  '本周主推搭配，面料亲肤，怎么穿都不出错。',
];

tables({
  // Those through which something was sold.
  photoShows: (db) =>
    db.deals
      .filter(({ photoShowId }) => photoShowId)
      .map(({ id, photoShowId, clerkId }, at) => {
        // A deal and its bill have the same id.
        const { lines, soldAt } = byId(db.bills, id)!;
        const styleIds = lines.map(({ skuId }) => byId(db.skus, skuId)!.styleId);
        // Takes all colours of the styles sold, not just the colour on the bill, so a single line
        // can give several photos.
        const shown = db.styleColors.filter(({ styleId }) => styleIds.includes(styleId));
        return {
          id: photoShowId,
          userId: clerkId,
          text: texts[at % texts.length]!,
          createdAt: `${soldAt.slice(0, 10)} 09:35:00`,
          photos: shown.map(({ picture }) => picture),
          styleColorIds: shown.map((styleColor) => styleColor.id),
          official: at % 3 === 2,
        };
      }),
});
