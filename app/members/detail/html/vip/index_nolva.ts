/*
 * Renames two figures of the member page, matched by field, and leaves the others with the name
 * the base page gives them.
 */
import { basePage, changePage } from 'core';
import type { page } from './index';

const base = basePage<typeof page>();
const names: Record<string, string> = { average_rate: '均购买频次', year_average_rate: '年购买频次' };

changePage<typeof base>({
  getFigures: (member) => base.getFigures(member).map((figure) => ({ ...figure, name: names[figure.field] ?? figure.name })),
});
