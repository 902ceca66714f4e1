/*
 * Shows the store's sent transfers on a tab page whose header button starts a new one.
 */
import { definePage } from 'core';
import { Header } from 'kit';
import { openNewTransfer, showSent } from '../../_sending';

export const page = definePage({
  ready() {
    showSent();
    Header.setButton({ rightBtnIcon: device.page.params.rightBtnIcon || 'icon-f311' });
  },

  onRightBtnClick: () => openNewTransfer('新增调拨单'),
});
