import type { ServerRecord } from 'core';
import { text } from 'kit';

/** A store's name alone, where the server has written the code behind it. */
export const plainName = (store: ServerRecord): string =>
  text(store, 'DEPARTMENT_NAME').replaceAll(`(${text(store, 'DEPARTMENT_USER_ID')})`, '');
