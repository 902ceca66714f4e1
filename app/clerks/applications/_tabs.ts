import { $, type ServerRecord, VekApiUI } from 'core';
import { list } from 'kit';

interface Options {
  service: string;
  /** Of those that wait, and of those that are decided. */
  tabs: [string, string];
  pageSize: number;
  /** Beside the paging, the search and the tab. */
  query: Record<string, unknown>;
  fields: (application: ServerRecord) => ServerRecord;
}

/** The tab of those that wait. */
export const waiting = '0';
export const chosenTab = () => $('.vektab.active').attr('val');

let hasOpenedOne = false;

/** Lists applications in two tabs. The pages that decide say nothing back, so the list loads anew when it is seen again. */
export function listApplications({ tabs: [undecided, decided], query, ...options }: Options): void {
  VekApiUI.initLayout();
  const applications = list({
    ...options,
    tabs: { [undecided]: waiting, [decided]: '1' },
    query: ({ page, size, search, tab }) => ({ pageIndex: page, pageSize: size, ...query, querySearch: search, state: tab }),
  });
  VekApiUI.onWindowShow(() => hasOpenedOne && applications.refresh());
}

/** Such a page's window is named as the page is. */
export function openApplication(page: string, title: string, applyId: string): void {
  hasOpenedOne = true;
  VekApiUI.openWindow('base', page, { title, content: `html/user/${page}`, applyId, state: chosenTab() });
}
