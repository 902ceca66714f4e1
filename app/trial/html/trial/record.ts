import { definePage, record, VekApiUI } from 'core';

export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    record({ service: 'trial.record', query: device.page.params });
  },
});
