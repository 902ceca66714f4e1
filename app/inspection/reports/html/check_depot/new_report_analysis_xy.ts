/*
 * Chooses between two lists of stores by `report_type`: "2" takes the patrol service, with a
 * search and counts of what is to be mended, and other values take the service for planned
 * inspections.
 */
import { definePage, html, type ServerRecord } from 'core';
import { text } from 'kit';
import { openCalendar, reportFilter, report_type, service } from '../../_periodReport';
import { findingsOf, strong, visitsOf } from '../../_common';
import { listStores } from '../../_storeList';

/**
 * Counts of 2, 5 and 3 read 巡店提报人2，整改项5，已整改完成3.
 */
const toMend = (store: ServerRecord) => {
  const [people, items, mended] = ['person_count', 'rectify_item', 'is_rectify_item'].map((name) => strong(text(store, name)));
  return html`巡店提报人${people}，整改项${items}，已整改完成${mended}`;
};

/** The stores that were inspected in the report's period, or that have something to mend, with their inspectors. */
export const page = definePage({
  ready() {
    const query = { ...reportFilter, query_type: '1' };
    // Hands on the inspector alone, because `openCalendar` also takes a second argument that
    // nothing else should fill.
    const open = (inspector: ServerRecord) => openCalendar(inspector);
    if (report_type === '2') {
      const name = service('MiraBrelService.patrol.PageQueryPatrolReportAreaDetailService');
      return listStores({ service: name, query, search: 'search', counts: toMend, did: findingsOf, open });
    }
    const name = service('MiraBrelService.checkDepot.PageQueryManagerAreaAnalysisDetailService');
    listStores({ service: name, query, did: (inspector) => visitsOf(inspector), open });
  },
});
