import { changePage } from 'core';
import type { routing } from '../_routing';
import { isPartner, openPartner } from '../shared/partners';

/** On all pages with menus, a tap on a partner's menu logs the user in to the partner's system. */
changePage<typeof routing>({
  onMyOpClickCall(_address, name, params) {
    if (isPartner(name)) void openPartner(name, params);
    return !isPartner(name);
  },
});
