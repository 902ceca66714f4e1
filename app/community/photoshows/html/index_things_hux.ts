import { definePage } from 'core';
import { community } from '../_community';
import { openPosting } from '../_feed';

/** The photo shows as a tab of the main window, whose header has no buttons for it. */
export const page = definePage({
  ready: () => community.showCommunity(),
  onRightBtnClick: () => openPosting(),
});
