import type { Fill } from '.';

export interface StoredFile {
  type: string;
  content: Buffer;
}

export interface Files {
  /** What phones uploaded, by stored path such as "User/u900001.jpg". */
  files: Map<string, StoredFile>;
}

export const files: Fill<Files> = {
  files: () => new Map(),
};
