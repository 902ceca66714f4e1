import { filterPanel } from 'kit';

const { items } = device.page.params;

/** Asks for filters from the groups that the opener gives. */
export const page = filterPanel(() => (Array.isArray(items) ? items : []));
