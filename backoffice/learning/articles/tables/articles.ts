import { keepGuides } from '../../../community/display/guides';
import { type Database, tables } from '../../../server/database';
import { day, now } from '../../../server/days';
import { bodyOf, shelves } from '../library';

/** A section or a group of articles. A group can have articles of several sections. */
interface ArticlePlace {
  id: string;
  /** The section type, "1" to "7". */
  type: string;
  name: string;
}

interface ArticleFile {
  id: string;
  title: string;
  /** The path below the attachments folder. */
  path: string;
  size: number;
}

export interface Article {
  id: string;
  type: string;
  sectionId: string;
  groupId: string;
  title: string;
  abstract: string;
  body: string;
  cover: string;
  createdAt: string;
  author: string;
  /** The address that opens instead of the article's own text, or "". */
  url: string;
  files: ArticleFile[];
  /** The article may be shared with people outside the company. */
  shareable: boolean;
  secret: boolean;
  published: boolean;
  /** The article also appears on the home tab. */
  onHome: boolean;
  /** The gold that a user gets for reading the article; 0 for most articles. */
  gold: number;
}

declare module '../../../server/database' {
  interface Database {
    articleSections: ArticlePlace[];
    articleGroups: ArticlePlace[];
    articles: Article[];
  }
}

const sectionId = (type: string, at: number) => `60${type}${at + 1}`;
/** The ids of the notices' groups begin at 6101. */
const groupId = (type: string, at: number) => (type === '4' ? String(6101 + at) : `61${type}${at + 1}`);

const writers = ['总部运营部', '商品部', '培训部', '陈列部', '人力资源部'];

function filesOf(db: Database, id: string, names: string[]): ArticleFile[] {
  return names.map((name, at) => {
    const path = `articles/${name}.pdf`;
    keepGuides(db, [path]);
    return { id: `${id}${at + 1}`, title: `${name}.pdf`, path, size: db.files.get(`Attachment/${path}`)!.content.length };
  });
}

/** 9:30 in the morning; for today never later than now. */
function morning(ago: number): string {
  const time = `${day(-ago)} 09:30:00`;
  return time < now() ? time : now();
}

tables({
  articleSections: () =>
    shelves.flatMap(({ type, sections }) => sections.map((name, at) => ({ id: sectionId(type, at), type, name }))),

  articleGroups: () => shelves.flatMap(({ type, groups }) => groups.map((name, at) => ({ id: groupId(type, at), type, name }))),

  articles(db) {
    const all = shelves.flatMap(({ type, articles }) => articles.map((sketch, nth) => ({ type, sketch, nth })));
    return all.map(({ type, sketch: [section, group, ago, title, abstract], nth }, at) => {
      const id = String(6201 + at);
      return {
        id,
        type,
        sectionId: sectionId(type, section),
        groupId: groupId(type, group),
        title,
        abstract,
        body: bodyOf(type, id, abstract),
        cover: `DepotDisplay/Original/article${id}.svg`,
        createdAt: morning(ago),
        author: writers[at % writers.length]!,
        url: type === '1' && nth === 2 ? 'brand.example' : '',
        files: type === '3' || nth % 3 === 1 ? filesOf(db, id, nth % 2 ? [title, `${title}（检查表）`] : [title]) : [],
        shareable: type === '1' || type === '6',
        secret: title.includes('现金') || title.includes('盘点'),
        // The last article of the tablet news is still a draft.
        published: !(type === '5' && nth === 3),
        onHome: type === '4',
        gold: nth % 3 === 1 ? 5 : 0,
      };
    });
  },
});
