/** Registries, terms and settings that every page has, in the order in which they may build on each other. */
export const sharedScripts = [
  'html/vip/script/vip_opts',
  'html/style/script/style_opts',
  'html/user/script/menus',
  'html/script/msg_datas',
  'script/common_custom',
  'script/language/lang',
  'script/settings/setting',
];
/** One file with all of them, and its like for each edition that adds to one. */
export const joinedScripts = 'script/shared';
