import { changePage } from 'core';
import type { page } from './articles';

const [displayGuidance, whiteBook] = ['3', '7'];

/** In this edition the display guides and the white book are shown without a list of the newest articles. */
changePage<typeof page>({
  kind: 'fashion_group',
  hasNewest: ![displayGuidance, whiteBook].includes(String(device.page.params.tab_type)),
});
