import { $, definePage, html, type Markup, type RequestResult, type ServerRecord, VekApi, VekApiUI } from 'core';
import { list, type List, onPull, stateLook, text } from 'kit';
import { takeSearchText } from '../../goods/shared/searchBox';
import markup from './_waiting.html';

interface Waiting {
  service: (params: ServerRecord) => Promise<RequestResult>;
  pageSize: number;
  /** Pulling the page down searches for the text that is in the search box now, not for the last one again. */
  searchesOnPull?: boolean;
  noticesOf: (plan: ServerRecord) => Markup[];
  /** The window and the page of a plan's details. */
  window: string;
  title: string;
  content: string;
}

/** A page that lists the store's plans of one kind with their members, for the manager to approve. */
export function waitingPlans({ service, pageSize, searchesOnPull, noticesOf, window, title, content }: Waiting) {
  let found: List<ServerRecord>;
  const page = definePage({
    ready() {
      $(document.body).prepend(markup);
      VekApiUI.initLayout();
      if (searchesOnPull) onPull(() => page.doSearch());
      found = list({
        service,
        pageSize,
        query: ({ page: pageindex, size: pagesize, search: paramName }) => ({
          pageindex,
          pagesize,
          depot_id: VekApi.getLoginUser().DEPARTID,
          paramName,
        }),
        fields: (plan) => ({
          look: stateLook(text(plan, 'msg')),
          notices: html`${noticesOf(plan)}`,
        }),
      });
    },

    doSearch(key?: string) {
      takeSearchText(key);
      found.reload();
    },

    selectall: () => page.doSearch(''),

    /** The plan may be approved on that page, so the list then loads anew. */
    to365Service(plan: ServerRecord) {
      const eventName = `${device.page.window}_${Date.now()}`;
      void VekApiUI.oneEvent(eventName, () => found.reload(), window, 'content');
      const names = ['plan_id', 'vip_name', 'vip_photo', 'msg', 'crade_name', 'vip_code'];
      const known = Object.fromEntries(names.map((name) => [name, text(plan, name)]));
      VekApiUI.openWindow('base', window, { title, content, ...known, eventName });
    },
  });
  return page;
}
