import { tables } from '../../server/database';

interface StoredFile {
  type: string;
  content: Buffer;
}

declare module '../../server/database' {
  interface Database {
    /** Uploaded files by their stored path, such as "User/u900001.jpg". */
    files: Map<string, StoredFile>;
  }
}

tables({
  files: () => new Map(),
});
