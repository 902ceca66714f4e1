import { keepGuides } from '../../../community/display/guides';
import { type Database, tables } from '../../../server/database';
import { lessons } from '../lessons';
import { type Question, questionOf } from '../questions';

interface MaterialGroup {
  id: string;
  name: string;
  /** The area of the learning park to which the group belongs. */
  area: string;
  /** Stored path, or "". */
  icon: string;
}

interface MaterialFile {
  id: string;
  title: string;
  /** Stored path. */
  path: string;
  size: number;
}

/** Something for staff to study. */
export interface Material {
  id: string;
  groupId: string;
  title: string;
  subtitle: string;
  body: string;
  files: MaterialFile[];
  pinned: boolean;
  secret: boolean;
  /** The grade of clerks for whom the material is meant; "" for all grades. */
  level: string;
  /** The time limit for the questions, in minutes; 0 for none. */
  minutes: number;
  /** The accuracy that a user needs to pass, in percent. */
  passMark: number;
  questions: Question[];
}

declare module '../../../server/database' {
  interface Database {
    materialGroups: MaterialGroup[];
    materials: Material[];
  }
}

/** The id of a group that has a menu of its own in one edition. */
const whysId = '4594';

/** The icons of the groups, in the order of the lessons. */
const signs = ['needle', 'handshake', 'heart', 'coat-hanger', 'cash-register', 'flag', 'package', 'shield-check', 'lightbulb'];

const bodyOf = (text: string[], picture: string) =>
  `<p>${text[0]}</p><p><img src="/UploadFiles/Attachment/${picture}.svg"></p>${text
    .slice(1)
    .map((line) => `<p>${line}</p>`)
    .join('')}`;

function fileOf(db: Database, id: string, title: string): MaterialFile {
  const path = `materials/${title}.pdf`;
  keepGuides(db, [path]);
  return { id: `${id}1`, title: `${title}.pdf`, path, size: db.files.get(`Attachment/${path}`)!.content.length };
}

tables({
  materialGroups: () =>
    lessons.map(({ group, area }, at) => ({
      id: group === '十万个为什么' ? whysId : String(5301 + at),
      name: group,
      area,
      icon: `User/topic-${signs[at]}.svg`,
    })),

  materials: (db) =>
    lessons.flatMap(({ titles, text, questions }, at) =>
      Object.entries(titles).map(([title, subtitle], nth, all) => {
        const id = String(5401 + at * 10 + nth);
        // The last material of each group has no questions, it is only to be read.
        const asked = nth === all.length - 1 ? [] : questions.filter((_, one) => one !== nth);
        return {
          id,
          groupId: db.materialGroups[at]!.id,
          title,
          subtitle,
          body: bodyOf(text, `study-${id}`),
          files: nth % 2 ? [] : [fileOf(db, id, title)],
          pinned: nth === 0,
          secret: nth === 3,
          level: nth < 2 ? '' : String(nth - 1),
          minutes: nth === 1 ? 5 : 0,
          passMark: 60,
          questions: asked.map((sketch, one) => questionOf(sketch, `${id}${one + 1}`)),
        };
      }),
    ),
});
