import { basePage, changePage } from 'core';
import type { page } from './sales';

const base = basePage<typeof page>();

/** This edition also shows the sales to old and to new members. */
changePage<typeof page>({
  words: () => ({ now: '本期销售', perPiece: '件单价' }),

  memberRows: () => [
    ...base.memberRows(),
    ['老V消费金额', 'old_vip_fsums'],
    ['老V消费占比', 'old_vip_zb'],
    ['新V消费金额', 'new_vip_fsums'],
    ['新V消费占比', 'new_vip_zb'],
  ],
});
