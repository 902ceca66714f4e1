/*
 * Calls the content function named in `footerEventName`, or else `onDepotSelectedV2`.
 */
import { definePage } from 'core';
import { callContent } from './_content';

export const footer = definePage({
  onDepotCommitV2: () => callContent(device.page.params.footerEventName || 'onDepotSelectedV2'),
});
