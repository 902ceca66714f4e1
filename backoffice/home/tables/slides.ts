import { type Database, tables } from '../../server/database';

/** A picture that leads to something which the company wants users to see. */
interface Slide {
  /** 0 store activity, 1 sales contest, 2 growth path, 3 material, 4 forum post, 6 article. */
  kind: string;
  refId: string;
  /** Stored path. */
  picture: string;
}

/** Slides that cover the app for some seconds when it starts. */
interface Splash {
  id: string;
  seconds: number;
  showsSeconds: boolean;
  canSkip: boolean;
  slides: Slide[];
}

declare module '../../server/database' {
  interface Database {
    /** The slides on the home tab of one edition. */
    slides: Slide[];
    /** Only the last splash is shown. */
    splashes: Splash[];
  }
}

type Row = [kind: string, refId: string | undefined, title: string, text: string, paint: string, light: string];

const rows = (db: Database): Row[] => [
  ['6', '6209', '双旦满赠', '满一千，赠羊绒围巾', '#8c2f2b', '#c8644e'],
  ['0', '5001', '新年陈列大赛', '上传照片，赢取金币', '#27475e', '#4f7f9c'],
  ['2', '5102', '金牌导购之路', '三十天，十二节课', '#3f5634', '#75935d'],
  ['1', db.contests[0]?.id, '销售擂台', '前三名有金币和奖杯', '#6b3f1d', '#b07a45'],
  ['3', db.materials[0]?.id, '今日一课', db.materials[0]?.title ?? '', '#40376b', '#7a70ab'],
  ['4', db.posts[0]?.id, '同事在聊', '来论坛说说您的做法', '#1f5450', '#4f918b'],
];

const pictureOf = ([, , title, text, paint, light]: Row) =>
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 350 140"><path fill="${paint}" d="M0 0H350V140H0Z"/>
<circle cx="290" cy="30" r="84" fill="${light}" opacity=".55"/><circle cx="338" cy="118" r="62" fill="${light}"/>
<g fill="#fff" font-family="sans-serif"><text x="22" y="66" font-size="27" font-weight="600">${title}</text><text x="22" y="92" font-size="14" opacity=".85">${text}</text></g></svg>`;

tables({
  slides: (db) =>
    rows(db).flatMap((row) => {
      const [kind, refId] = row;
      if (!refId) return [];
      const picture = `Attachment/slide${refId}.svg`;
      db.files.set(picture, { type: 'image/svg+xml', content: Buffer.from(pictureOf(row)) });
      return { kind, refId, picture };
    }),

  // The demo has no splash, so that it starts quickly.
  splashes: () => [],
});
