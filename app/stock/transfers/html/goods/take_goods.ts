/*
 * Shows the transfers that come to the store, though its header button starts one that sends goods
 * out.
 */
import { definePage } from 'core';
import { Header } from 'kit';
import { showReceived } from '../../_receiving';
import { openNewTransfer } from '../../_sending';

export const page = definePage({
  ready() {
    showReceived();
    Header.setButton({ rightBtnIcon: device.page.params.rightBtnIcon || 'icon-f311' });
  },

  onRightBtnClick: () => openNewTransfer('新增调拨单'),
});
