import { Dates, definePage, getLocation, getWeather, Vek, VekApiUI } from 'core';
import { isInFront, latest } from 'kit';
import { drawPart } from './_parts';

const renewalMilliseconds = 30 * 60_000;
const noNetwork = 5;
/** The city whose weather is shown until the phone knows its location. */
const homeCity = '广州';

let shownCity = '';
let startedAt = new Date(0);
let timer = 0;

const readWeather = latest(getWeather);

function dayName(text: string): string {
  const date = Vek.getDate(text);
  if (!date) return '';
  const days = Math.round((date.getTime() - Dates.addDays(new Date(), 0).getTime()) / 86_400_000);
  return ['今天', '明天'][days] ?? Dates.format(date, 'M/d');
}

/** The date, and the weather forecast for the user's location. */
export const today = definePage({
  showDate() {
    const now = new Date();
    drawPart('date', [{ date: Dates.format(now, 'yyyy/M/d'), weekday: Dates.format(now, 'EEE'), city: shownCity }]);
  },

  /** Runs once a day: after that the forecast renews itself. */
  startWeather() {
    if (Dates.isCurDay(startedAt, new Date())) return;
    startedAt = new Date();
    void today.setWeather(shownCity || homeCity);
    void today.showWeather();
  },

  async showWeather() {
    const place = await getLocation(null, async ({ code }) => {
      // Without a network the page already shows a message. The search takes up to half a minute: the user may be selling.
      if (code !== noNetwork && (await isInFront())) void VekApiUI.showToast('获取位置信息失败');
    });
    if (!place?.city) return;
    await today.setWeather(place.city);
    clearTimeout(timer);
    timer = window.setTimeout(today.showWeather, renewalMilliseconds);
  },

  async setWeather(city: string) {
    const data = (await readWeather(city))?.data;
    if (String(data?.showapi_res_code) !== '0') return;
    const days = [data.showapi_res_body?.f1, data.showapi_res_body?.f2].filter(Vek.isObject);
    if (!days.length) return;
    // The city changes only together with its forecast.
    shownCity = city.replace('市', '');
    today.showDate();
    drawPart('weather', days, ({ day }) => ({ name: dayName(day) }));
  },
});
