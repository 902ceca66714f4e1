import type { ServerRecord } from 'core';
import { text } from 'kit';

/** "湖滨路店（HZ01）"; some names hold the code already. */
export function storeName(store: ServerRecord): string {
  const [name, code] = [text(store, 'department_name'), text(store, 'department_user_id')];
  return name && code && !name.includes(code) ? `${name}（${code}）` : name;
}

/** A store's name without the code that the server may have written behind it. */
export const plainName = (store: ServerRecord): string =>
  text(store, 'department_name').replaceAll(`(${text(store, 'department_user_id')})`, '');
