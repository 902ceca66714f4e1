import { VekApiUI } from 'core';

/** Opens the record of all that was earned and spent. */
export const openLog = (title: string, nums: string): void =>
  void VekApiUI.openWindow('base', 'my_grades_history', { title, content: 'html/clerk/my_grades_history', nums });
