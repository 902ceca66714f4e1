import type { MsgMenuItem } from 'core';
import { text } from 'kit';

/** The server may send colours of its own, and nothing else may get into the style. */
const colour = (given: string, otherwise: string) => (CSS.supports('color', given) ? given : otherwise);

/** How a type of to-dos shows in a row. What the server says goes before what the app knows. */
export function typeLook(type: MsgMenuItem) {
  const name = text(type, 'MENU_NAME', 'msg_type_name');
  const remark = text(type, 'MENU_REMARK', 'msg_type_remark');
  const ground = colour(text(type, 'MENU_BG_COLOR', 'bg_color'), 'var(--accent)');
  const ink = colour(text(type, 'MENU_ICON_COLOR'), '');
  return {
    name,
    // One that only repeats the name tells nothing.
    remark: remark === name ? '' : remark,
    picture: text(type, 'MENU_ICON', 'icon'),
    ground,
    // As in the home tab: the sign in a dark shade of the ground, which is thinned.
    ink: ink || `color-mix(in srgb, ${ground} 75%, black)`,
    look: ink ? '' : 'thin',
  };
}
