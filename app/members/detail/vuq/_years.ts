import { getYearsRange } from 'core';

/** The years that the store looks back on. */
export interface Years {
  /** How many before this one. */
  back: number;
  /** As the services want them: "2023,2026". */
  date: string;
}

export const path = 'mira-service-mobile/api/mobile/vip/sub';

/** Undefined when the server doesn't say; the next call asks again. */
export async function yearsOfStore(): Promise<Years | undefined> {
  const range = await getYearsRange();
  return range && { back: range[1] - range[0], date: range.join() };
}
