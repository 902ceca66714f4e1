import type { MsgMenuItem } from 'core';
import { text } from 'kit';

/** Checks the server's colours, so that nothing else gets into the style. */
const colour = (given: string, otherwise: string) => (CSS.supports('color', given) ? given : otherwise);

/** The row of a type of to-dos. The server's texts and colours take precedence over the app's own. */
export function typeLook(type: MsgMenuItem) {
  const name = text(type, 'MENU_NAME', 'msg_type_name');
  const remark = text(type, 'MENU_REMARK', 'msg_type_remark');
  const ground = colour(text(type, 'MENU_BG_COLOR', 'bg_color'), 'var(--accent)');
  const ink = colour(text(type, 'MENU_ICON_COLOR'), '');
  return {
    name,
    // A remark that only repeats the name is left out.
    remark: remark === name ? '' : remark,
    picture: text(type, 'MENU_ICON', 'icon'),
    ground,
    // As in the home tab: the icon has a dark shade of the background colour, and the background itself is lightened.
    ink: ink || `color-mix(in srgb, ${ground} 75%, black)`,
    look: ink ? '' : 'thin',
  };
}
