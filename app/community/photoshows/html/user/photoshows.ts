/*
 * Shows the community feed under a header button that leads to writing a new post.
 */
import { definePage } from 'core';
import { Header } from 'kit';
import { community } from '../../_community';
import { openPosting } from '../../_feed';

export const page = definePage({
  ready() {
    community.showCommunity();
    Header.setButton({ rightBtnIcon: 'icon-f311' });
  },

  onRightBtnClick: () => openPosting(),
});
