/** Everybody has one day off a week: the last of them, in days from today. */
export const lastDayOff = (userId: string): number => -((6 + 3 * (Number(userId) - 3001)) % 7);

/** The shift of somebody in a store, so many days from today. Early and late weeks take turns, and managers bridge the two. */
export function shiftOn(offset: number, userId: string, isManager: boolean): string {
  if (isManager) return '3';
  const week = Math.floor((offset - lastDayOff(userId)) / 7);
  return (week + Number(userId)) % 2 ? '1' : '2';
}
