import { getYearsRange } from 'core';

/** The years that the store looks back on. */
export interface Years {
  /** How many years before this one. */
  back: number;
  /** The first and the last year as the services want them, such as "2023,2026". */
  date: string;
}

export const path = 'mira-service-mobile/api/mobile/vip/sub';

/** Undefined when the server doesn't answer the years; the next call asks again. */
export async function yearsOfStore(): Promise<Years | undefined> {
  const range = await getYearsRange();
  return range && { back: range[1] - range[0], date: range.join() };
}
