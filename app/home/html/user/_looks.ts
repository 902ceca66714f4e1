/** What a tile shows: its picture in `css/home/images`, or its glyph where there is none or pictures aren't wanted. */
export const look = (picture: string, iconClass: string, iconColor = '#CAB47B') => ({
  iconImage: picture && `css/home/images/${picture}.png`,
  iconClass,
  iconColor,
});

export const glyph = (iconClass: string, iconColor?: string) => look('', iconClass, iconColor);

/** A glyph has the colour of its subject, as the pictures have. */
const subject = (colour: string) => (picture: string, iconClass: string) => look(picture, iconClass, colour);
export const member = subject('#b8491c');
export const goods = subject('#2355cf');
export const selling = subject('#0b6a78');
export const store = subject('#0a7447');
export const learning = subject('#5a43c4');
export const report = subject('#8a5510');
export const community = subject('#a3306b');
