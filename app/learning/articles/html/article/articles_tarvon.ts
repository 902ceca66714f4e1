import { changePage } from 'core';
import type { page } from './articles';

const [displayGuidance, whiteBook] = ['3', '7'];

/** What is looked up there is never news. */
changePage<typeof page>({
  kind: 'fashion_group',
  hasNewest: ![displayGuidance, whiteBook].includes(String(device.page.params.tab_type)),
});
