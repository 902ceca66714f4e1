import { readFileSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { renderSVG } from 'uqr';
import { send, sendJson } from '../server/http';
import { random } from '../server/random';
import { day } from '../server/days';

/** A picture with the QR code of a text. */
export function answerQrCode(_request: IncomingMessage, response: ServerResponse, address: URL): void {
  send(response, 'image/svg+xml', renderSVG(address.searchParams.get('code') || ' '), { 'Cache-Control': 'max-age=86400' });
}

/** The kinds of weather, each with its icon and the icon's colour. */
const skies = [
  ['晴', 'sun', '#d98200'],
  ['多云', 'cloud-sun', '#2f7fc4'],
  ['阴', 'cloud', '#6b7482'],
  ['小雨', 'cloud-rain', '#2355cf'],
  ['雷阵雨', 'cloud-lightning', '#5a43c4'],
] as const;

/** Plays the weather service. The same city and day always get the same forecast. */
export function answerWeather(request: IncomingMessage, response: ServerResponse, address: URL): void {
  const shown = skies[Number(/(\d)\.svg$/.exec(address.pathname)?.[1])];
  if (shown) {
    const drawing = readFileSync(`node_modules/@phosphor-icons/core/assets/duotone/${shown[1]}-duotone.svg`, 'utf8');
    return send(response, 'image/svg+xml', drawing.replace('<svg ', `<svg color="${shown[2]}" `), {
      'Cache-Control': 'max-age=86400',
    });
  }
  const city = address.searchParams.get('area');
  const forecast = (offset: number) => {
    const date = day(offset);
    const chance = random(`${city}${date}`);
    const drawn = chance.between(0, skies.length - 1);
    // It is warmest in July and coldest in January.
    const warm = Math.round(18 - 14 * Math.cos(((Number(date.slice(5, 7)) - 1) / 6) * Math.PI)) + chance.between(-3, 3);
    // On cool days there are no thunderstorms.
    const sky = warm < 20 ? Math.min(drawn, skies.length - 2) : drawn;
    return {
      day: date.replaceAll('-', ''),
      day_weather: skies[sky]![0],
      day_weather_pic: `http://${request.headers.host}/weather/${sky}.svg`,
      day_air_temperature: String(warm),
      night_air_temperature: String(warm - chance.between(5, 10)),
    };
  };
  if (!city) return sendJson(response, { showapi_res_code: -1, showapi_res_error: '没有这个城市' });
  sendJson(response, { showapi_res_code: 0, showapi_res_error: '', showapi_res_body: { f1: forecast(0), f2: forecast(1) } });
}
