/*
 * Loads a record from a service, with the page's parameters as the query.
 */
import { definePage, VekApiUI } from 'core';
import { record } from 'kit';

export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    record({ service: 'trial.record', query: device.page.params });
  },
});
