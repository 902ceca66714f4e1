import $ from 'jquery';
import { Vek } from '../../runtime/Vek';
import { ask } from '../ask';

export interface Region {
  name: string;
  /** The regions within this one. */
  sub: Region[];
}

interface RegionOptions {
  title?: string;
  /** The region that is chosen at first, in place of the last choice. */
  province?: string;
  city?: string;
  district?: string;
  /** 1 lets the user choose only a province, 2 a province and a city. */
  layout?: { col?: number };
  /** The regions to choose from, in place of the country's. */
  datas?: Region[];
}

interface RegionChoice {
  province: string;
  city: string;
  district: string;
  /** The whole address as one text. If the city has the same name as its province, the name is written once. */
  address: string;
  addressShort: string;
}

declare global {
  /** The country's provinces with their cities and districts. */
  // eslint-disable-next-line no-var
  var arrCity: Region[] | undefined;

  interface JQuery<TElement = HTMLElement> {
    /** Lets the user choose a region. The element keeps the choice, with which the next call begins. */
    showAddressSelect(options?: RegionOptions, callback?: (choice: RegionChoice) => void): Promise<RegionChoice | undefined>;
  }
}

$.fn.showAddressSelect = async function (this: JQuery, options: RegionOptions = {}, callback) {
  const { title = '请选择', datas, layout } = options;
  const chosen = ['province', 'city', 'district'].map((level) => Vek.getVal(options, level, true) || this.data(level) || '');
  const levels = [1, 2].includes(Number(layout?.col)) ? Number(layout!.col) : 3;
  const params = { title, chosen: chosen.slice(0, levels), levels, regions: datas?.length ? datas : undefined };
  const answer = await ask<string[]>({ url: 'html/UI/region_pop', params });
  if (!answer) return undefined;
  const [province, city = '', district = ''] = answer;
  const address = [...new Set(answer)].join('').trim();
  this.data({ province, city, district });
  const choice = { province, city, district, address, addressShort: address };
  callback?.(choice);
  return choice;
};
