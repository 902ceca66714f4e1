import { VekApiUI } from 'core';

/** Opens a colleague's profile, with the ways to reach her. */
export function openProfile(user_id: string): void {
  if (user_id) VekApiUI.openWindow('base', 'common_user_info', { title: '个人信息', content: 'html/common/user_info', user_id });
}
