import { VekApiUI } from 'core';

/** Opens the list of stored-value cards that are on offer. */
export const openPlans = (): void =>
  VekApiUI.openWindow('base', 'the_card_plan', { title: '储值卡方案', content: 'html/kqf/the_card_plan' });
