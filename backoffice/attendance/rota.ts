/** Everybody has one day off a week. This is the latest one, in days from today. */
export const lastDayOff = (userId: string): number => -((6 + 3 * (Number(userId) - 3001)) % 7);

/** A user's shift, `offset` days from today. Clerks change weekly between early and late; managers work in between. */
export function shiftOn(offset: number, userId: string, isManager: boolean): string {
  if (isManager) return '3';
  const week = Math.floor((offset - lastDayOff(userId)) / 7);
  return (week + Number(userId)) % 2 ? '1' : '2';
}
