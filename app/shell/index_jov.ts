import { Brel, changePage } from 'core';
import type { MainWindow } from './index';

/** Enrolled members, assigned members, and readers of what was forwarded: the server knows whether a reward is due. */
const rewards = [{ type: '1007' }, { type: '1008' }, { type: '1012', sub_type: '10120002' }];

function doCheckReciveGold(): void {
  for (const reward of rewards) void Brel.getGoldreward(reward, () => {});
}

changePage<MainWindow>({ onIndexAppear: doCheckReciveGold, onIndexResume: doCheckReciveGold });
