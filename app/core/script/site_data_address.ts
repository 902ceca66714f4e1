import { useCascaderAreaData } from '@vant/area-data';

export interface Region {
  name: string;
  /** The regions in it. */
  sub: Region[];
}

declare global {
  /** The country's provinces with their cities and districts. */
  // eslint-disable-next-line no-var
  var arrCity: Region[] | undefined;
}

const regions = (list: ReturnType<typeof useCascaderAreaData> = []): Region[] =>
  list.map(({ text, children }) => ({ name: text, sub: regions(children) }));

globalThis.arrCity = regions(useCascaderAreaData());
