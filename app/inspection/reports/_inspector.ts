// One inspector with his stores in the report's period. The page holds places for a record and a list, and its style
// sheet imports `_inspector.css`.
import { $, definePage, html, type Markup, type ServerRecord, VekApiUI } from 'core';
import { list, record, text } from 'kit';
import { storeLine, strong } from './_common';
import markup from './_inspector.html';

$(document.body).append(markup);

interface InspectorOptions {
  /** The service of the inspector's figures, and that of his stores. */
  figures: string;
  stores: string;
  query: ServerRecord;
  counts?: (figures: ServerRecord) => Markup;
  did: (store: ServerRecord) => Markup;
  open: (store: ServerRecord) => unknown;
}

function visits(figures: ServerRecord): Markup {
  const [days, stores, times] = ['check_days', 'check_depot_number', 'check_depot_nums'].map((name) =>
    strong(text(figures, name)),
  );
  return html`当月巡店${days}天,共巡店${stores}家,${times}次`;
}

export function showInspector({ figures, stores, query, counts = visits, did, open }: InspectorOptions): void {
  VekApiUI.initLayout();
  definePage({ toUserItemClick: open });
  record({ service: figures, query, fields: (found) => ({ counts: counts(found) }) });
  list({
    service: stores,
    pageSize: 10,
    query: ({ page: pageindex, size: pagesize }) => ({ pageindex, pagesize, ...query }),
    fields: (store) => ({ store: storeLine(store), did: did(store) }),
  });
}
