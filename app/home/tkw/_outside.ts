import { changePage } from 'core';
import type { routing } from '../_routing';
import { isPartner, openPartner } from '../shared/partners';

/** On each page with menus, those of the partners' systems sign the person on there. */
changePage<typeof routing>({
  onMyOpClickCall(_address, name, params) {
    if (isPartner(name)) void openPartner(name, params);
    return !isPartner(name);
  },
});
