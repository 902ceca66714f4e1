/*
 * Builds a nested tree of region names from Vant's area data and publishes it as
 * `globalThis.arrCity`.
 */
import { useCascaderAreaData } from '@vant/area-data';
import type { Region } from '../ui/widgets/regions';

const regions = (list: ReturnType<typeof useCascaderAreaData> = []): Region[] =>
  list.map(({ text, children }) => ({ name: text, sub: regions(children) }));

globalThis.arrCity = regions(useCascaderAreaData());
