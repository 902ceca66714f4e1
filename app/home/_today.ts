import { Dates, definePage, getLocation, getWeather, Vek, VekApi, type ServerRecord } from 'core';
import { drawPart } from './_parts';
import { askStore } from './_user';

const halfHour = 30 * 60_000;
let city = '';
let timer = 0;
let latest = 0;

function dayName(text: string): string {
  const date = Vek.getDate(text);
  if (!date) return '';
  const days = Math.round((date.getTime() - Dates.addDays(new Date(), 0).getTime()) / 86_400_000);
  return ['今天', '明天'][days] ?? Dates.format(date, 'M/d');
}

/** The day, and what the weather is going to be where the person is. */
export const today = definePage({
  showDate() {
    const now = new Date();
    drawPart('date', [{ date: Dates.format(now, 'yyyy/M/d'), weekday: Dates.format(now, 'EEE'), city }]);
  },

  async loadWeather() {
    clearTimeout(timer);
    const load = ++latest;
    const place = await getLocation(null, () => {});
    const area = place?.city || Vek.getVal(VekApi.getLoginUser().DEPOTINF ?? (await askStore()), 'DEPARTMENT_CITY', '1') || '广州';
    const { data } = await getWeather(area);
    if (load !== latest) return;
    timer = window.setTimeout(today.loadWeather, halfHour);
    if (String(data?.showapi_res_code) !== '0') return;
    city = area.replace('市', '');
    today.showDate();
    today.drawWeather(data.showapi_res_body);
  },

  drawWeather({ f1, f2 }: ServerRecord) {
    drawPart('weather', [f1, f2].filter(Vek.isObject), ({ day }) => ({ name: dayName(day) }));
  },
});
