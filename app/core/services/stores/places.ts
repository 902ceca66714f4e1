import { answer } from '../../runtime/callbacks';
import type { RequestResult } from '../../runtime/types';
import { VekApi } from '../../runtime/VekApi';
import { VekApiUI } from '../../ui/VekApiUI';

export interface Place {
  lon: number;
  lat: number;
  address: string;
  province: string;
  city: string;
  district: string;
  streetName: string;
  streetNumber: string;
}

/** The reason why the position or address could not be found, with the part of the place that is known. */
interface NoPlace extends Partial<Place> {
  msg: string;
  code?: number;
}

/** The texts for the error codes of the map service, by their index. */
const addressFailures = [
  '未知错误',
  '检索词有岐义',
  '检索地址有岐义',
  '没有找到检索结果',
  'key错误',
  '网络连接错误',
  '网络连接超时',
  '还未完成鉴权，请在鉴权通过后重试',
];

/** Inside a building a phone may look for its position without end, and on a bad line for its address. */
const searchMilliseconds = 30_000;

/**
 * The phone's position with its address. With `onlyone` true there is no address, which is faster. A failure goes to
 * `fail`, or is shown to the user.
 */
export async function getLocation(
  call?: ((place: Place) => unknown) | null,
  fail?: ((failure: NoPlace) => unknown) | null,
  onlyone?: boolean,
): Promise<Place | undefined> {
  const refuse = (failure: NoPlace, show: () => unknown) => {
    if (fail) answer(fail, failure);
    else show();
    return undefined;
  };
  const tooLate = new Promise<{ ok: false; error: string; code?: number }>((resolve) =>
    setTimeout(resolve, searchMilliseconds, { ok: false, error: '定位超时' }),
  );
  const position = await Promise.race([device.location.position(), tooLate]);
  if (!position.ok) {
    const { error: msg } = position;
    return refuse({ msg }, () => device.dialogs.alert({ text: `定位失败: ${msg}` }));
  }
  const { longitude: lon, latitude: lat } = position;
  const place: Place = { lon, lat, address: '', province: '', city: '', district: '', streetName: '', streetNumber: '' };
  if (onlyone !== true) {
    const found = await Promise.race([device.location.address({ longitude: lon, latitude: lat }), tooLate]);
    if (!found.ok) {
      const code = found.code === 'NETWORK_ERROR' ? 5 : found.code;
      const msg = found.error || (code === undefined ? '' : (addressFailures[code] ?? String(code)));
      return refuse({ lon, lat, code, msg }, () => VekApiUI.showToast(`获取位置信息失败: ${msg}`));
    }
    const { address, province, city, district, street: streetName, number: streetNumber } = found;
    Object.assign(place, { address, province, city, district, streetName, streetNumber });
  }
  answer(call, place);
  return place;
}

/**
 * The weather in a city, found by its name. `data` is the weather service's own record, whose `showapi_res_code` is "0"
 * after a success.
 */
export async function getWeather(city: string, call?: ((result: RequestResult) => unknown) | null): Promise<RequestResult> {
  const { weather_url, bd_apikey = '', al_appcode_weather = '' } = VekApi.appConfig();
  if (!weather_url) {
    const result = { success: false, msg: '没有设置天气服务', data: '' };
    answer(call, result);
    return result;
  }
  const headers = { apikey: bd_apikey, Authorization: `APPCODE ${al_appcode_weather}` };
  return VekApi.ajax(`${weather_url}/area-to-weather`, { area: city, needIndex: 1 }, null, null, call, 'json', 'GET', headers);
}
