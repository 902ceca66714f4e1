import type { ContentLog } from '../../engagement/tables/talk';
import type { Database } from '../../server/database';
import { day, now } from '../../server/days';
import { random } from '../../server/random';
import { shelves } from './library';
import type { Article } from './tables/articles';

/** The kind of content that stands for an article in logs and comments. */
const articleKind = '2';

const newestFirst = (articles: Article[]) => [...articles].sort((a, b) => b.createdAt.localeCompare(a.createdAt));

/** Records of the articles that users have read so far. The demo users have read all but the newest. */
export function earlierReads(db: Database): ContentLog[] {
  const chance = random('article reads');
  const readers = db.users.filter(({ type, enabled, hasLeft }) => type === '2' && enabled && !hasLeft);
  const demoUsers = db.users.slice(0, 4);
  return shelves.flatMap(({ type, unread }) =>
    newestFirst(db.articles.filter((article) => article.type === type)).flatMap(({ id, createdAt }, nth) => {
      const others = readers.filter((reader) => !demoUsers.includes(reader) && chance.chance(0.2));
      const at = createdAt.startsWith(day()) ? now() : `${createdAt.slice(0, 10)} 18:00:00`;
      return [...(nth < unread ? [] : demoUsers), ...others].map((reader) => ({
        targetKind: articleKind,
        targetId: id,
        kind: '0',
        userId: reader.id,
        at,
      }));
    }),
  );
}

/** The articles that a user has opened, by id. */
export const readBy = (db: Database, userId: string): Set<string> =>
  new Set(
    db.contentLogs.flatMap((log) =>
      log.targetKind === articleKind && log.kind === '0' && log.userId === userId ? log.targetId : [],
    ),
  );

/** How many of these articles a user hasn't read, counted by the key from `keyOf`. */
export function countUnread(db: Database, userId: string, articles: Article[], keyOf: (article: Article) => string) {
  const read = readBy(db, userId);
  const counts = new Map<string, number>();
  for (const article of articles) {
    const key = keyOf(article);
    counts.set(key, (counts.get(key) ?? 0) + Number(!read.has(article.id)));
  }
  return [...counts];
}
