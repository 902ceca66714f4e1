/** The days between which something holds, as lists show them. What has no end says since when. */
export const periodText = (begin: string, end: string): string => (end ? `${begin} ~ ${end}` : begin && `${begin} 起`);
