import { $, type ServerRecord, VekApiUI } from 'core';
import { list } from 'kit';

interface Options {
  service: string;
  /** The names of the two tabs: for undecided and for decided applications. */
  tabs: [string, string];
  pageSize: number;
  /** Further parameters besides the paging, the search text and the tab. */
  query: Record<string, unknown>;
  fields: (application: ServerRecord) => ServerRecord;
}

/** The code of the tab with undecided applications. */
export const waiting = '0';
export const chosenTab = () => $('.vektab.active').attr('val');

let hasOpenedOne = false;

/**
 * Lists applications in two tabs. The pages of the applications don't report decisions, so the list loads anew whenever it is
 * shown again.
 */
export function listApplications({ tabs: [undecided, decided], query, ...options }: Options): void {
  VekApiUI.initLayout();
  const applications = list({
    ...options,
    tabs: { [undecided]: waiting, [decided]: '1' },
    query: ({ page, size, search, tab }) => ({ pageIndex: page, pageSize: size, ...query, querySearch: search, state: tab }),
  });
  VekApiUI.onWindowShow(() => hasOpenedOne && applications.refresh());
}

/** Opens an application. The window has the same name as the page. */
export function openApplication(page: string, title: string, applyId: string): void {
  hasOpenedOne = true;
  VekApiUI.openWindow('base', page, { title, content: `html/user/${page}`, applyId, state: chosenTab() });
}
