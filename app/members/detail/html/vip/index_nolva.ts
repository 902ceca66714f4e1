import { basePage, changePage } from 'core';
import type { page } from './index';

const base = basePage<typeof page>();
const names: Record<string, string> = { 回购周期: '均购买频次', 年回购周期: '年购买频次' };

changePage<typeof base>({
  getFigures: (member) => base.getFigures(member).map((figure) => ({ ...figure, name: names[figure.name] ?? figure.name })),
});
