import { Vek } from 'core';

/**
 * The metres of a reply's `distances`, which may end in "米", rounded as they are shown and judged. Undefined when the place has
 * no position.
 */
export function readDistance(given: string): number | undefined {
  const figure = given.replace('米', '');
  if (!Vek.isNumber(figure)) return undefined;
  const metres = Vek.getFloatValue(figure, 4);
  return metres < 1000 ? Vek.getFloatValue(metres, 1) : metres;
}

export const distanceText = (metres: number): string =>
  metres < 1000 ? `${metres}米` : `${Vek.getFloatValue(metres / 1000, 1)}公里`;

export const limitText = (metres: number): string => (metres > 1000 ? `${metres / 1000}公里` : `${metres}米`);

/** A distance that is exactly the limit is still within it. */
export const isWithin = (distance: number, limit: number): boolean => distance >= 0 && distance <= limit;
