import { Brel, changePage } from 'core';
import type { MainWindow } from './index';

/**
 * Rewards for enrolled members, for assigned members, and for readers of shared articles. The server knows whether one
 * is due.
 */
const rewards = [{ type: '1007' }, { type: '1008' }, { type: '1012', sub_type: '10120002' }];

function doCheckReciveGold(): void {
  for (const reward of rewards) void Brel.getGoldreward(reward, () => {});
}

changePage<MainWindow>({ onIndexAppear: doCheckReciveGold, onIndexResume: doCheckReciveGold });
