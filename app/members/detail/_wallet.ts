/*
 * Reads the member's balance and writes it into the wallet's row. After a failure the row itself
 * becomes the retry button, as a tap on it runs `vipye` again.
 */
import { $, definePage } from 'core';
import { latest, recordOf, request, text } from 'kit';
import { vip_id } from './_member';

const readWallet = latest(() => request('MiraBrelService.vip_purse.QueryVipPurseService', { vip_id }));

/** Shows the balance in the row that leads to the wallet. */
export const memberWallet = definePage({
  async vipye() {
    const result = await readWallet();
    if (!result) return;
    const { success, data, msg } = result;
    const balance = text(recordOf(data), 'VIP_PURSE');
    // Null removes an attribute, so a success clears the retry and the message of an earlier
    // failure.
    const place = $('.vip-wallet').attr({ tap: success ? null : 'vipye', title: success ? null : msg });
    place.toggleClass('text-danger', !success).text(success ? `${balance || '-'}元` : '余额查询失败，点击重试');
  },
});
