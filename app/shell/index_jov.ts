import { Brel, basePage, changePage } from 'core';
import type { page } from './index';

/** Enrolled members, assigned members, and readers of what was forwarded: the server knows whether a reward is due. */
const rewards = [{ type: '1007' }, { type: '1008' }, { type: '1012', sub_type: '10120002' }];

function claimGold(): void {
  for (const reward of rewards) void Brel.getGoldreward(reward, () => {});
}

const base = basePage<typeof page>();

changePage<typeof base>({
  onIndexAppear() {
    base.onIndexAppear();
    claimGold();
  },
  onIndexResume() {
    base.onIndexResume();
    claimGold();
  },
});
