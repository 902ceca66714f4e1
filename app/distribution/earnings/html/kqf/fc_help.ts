import { definePage, VekApiUI } from 'core';

/** How commissions come about. */
export const page = definePage({ ready: () => VekApiUI.initLayout() });
