/** The scripts with registries, words and settings that every page loads. Later ones may use earlier ones. */
export const sharedScripts = [
  'html/vip/script/vip_opts',
  'html/style/script/style_opts',
  'html/user/script/menus',
  'html/script/msg_datas',
  'script/common_custom',
  'script/language/lang',
  'script/settings/setting',
];
/** The one file into which the build joins these scripts. An edition with add-ons for them has a joined file of its own. */
export const joinedScripts = 'script/shared';
