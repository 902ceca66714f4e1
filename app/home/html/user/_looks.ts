/** The look of a tile: its picture in `css/home/images`, or its icon if there is no picture or the edition shows none. */
export const look = (picture: string, iconClass: string, iconColor = '#CAB47B') => ({
  iconImage: picture && `css/home/images/${picture}.png`,
  iconClass,
  iconColor,
});

export const glyph = (iconClass: string, iconColor?: string) => look('', iconClass, iconColor);

/** Icons have the colour of their subject, as the pictures do. */
const subject = (colour: string) => (picture: string, iconClass: string) => look(picture, iconClass, colour);
export const member = subject('#7c4d3b');
export const goods = subject('#455b82');
export const selling = subject('#216573');
export const store = subject('#34674d');
export const learning = subject('#5e537e');
export const report = subject('#6f562a');
export const community = subject('#794a60');
