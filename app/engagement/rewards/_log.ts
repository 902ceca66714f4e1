import { VekApiUI } from 'core';

/** Opens the list of all gold that was earned and spent. `nums` is the balance. */
export const openLog = (title: string, nums: string): void =>
  void VekApiUI.openWindow('base', 'my_grades_history', { title, content: 'html/clerk/my_grades_history', nums });
