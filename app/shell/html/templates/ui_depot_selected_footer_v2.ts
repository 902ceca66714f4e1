import { definePage } from 'core';
import { callContent } from './_content';

export const footer = definePage({
  onFootCommit: () => callContent(device.page.params.footerEventName || 'onDepotSelectedV2'),
});
