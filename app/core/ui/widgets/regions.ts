import $ from 'jquery';
import { Vek } from '../../runtime/Vek';
import { ask } from '../ask';

export interface Region {
  name: string;
  /** The regions in it. */
  sub: Region[];
}

interface RegionOptions {
  title?: string;
  /** The region to begin with, in place of the one that was chosen last. */
  province?: string;
  city?: string;
  district?: string;
  /** 2 asks for province and city only, 1 for the province. */
  layout?: { col?: number };
  /** Other regions than the country's. */
  datas?: Region[];
}

interface RegionChoice {
  province: string;
  city: string;
  district: string;
  /** All as one text, in which a city of the province's name stands once. */
  address: string;
  addressShort: string;
}

declare global {
  /** The country's provinces with their cities and districts. */
  // eslint-disable-next-line no-var
  var arrCity: Region[] | undefined;

  interface JQuery<TElement = HTMLElement> {
    /** Asks for a region. The element remembers the choice, and the next question begins with it. */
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
