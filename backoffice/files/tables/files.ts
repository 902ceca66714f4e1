import { tables } from '../../server/database';

interface StoredFile {
  type: string;
  content: Buffer;
}

declare module '../../server/database' {
  interface Database {
    /** What phones uploaded, by stored path such as "User/u900001.jpg". */
    files: Map<string, StoredFile>;
  }
}

tables({
  files: () => new Map(),
});
