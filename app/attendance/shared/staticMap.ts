import { html, type Markup, Vek, VekApi } from 'core';

/** A small map with a red marker at a position. Empty when the position is unknown, or when the app has no map service. */
export function staticMap(longitude: unknown, latitude: unknown): Markup {
  const { map_url, map_key = '' } = VekApi.appConfig();
  if (!map_url || !Vek.isNumber(longitude) || !Vek.isNumber(latitude)) return html``;
  const position = `${longitude},${latitude}`;
  const look = 'width=280&height=140&zoom=18&scale=2&copyright=0';
  const query = `ak=${encodeURIComponent(map_key)}&${look}&center=${position}&markers=${position}&markerStyles=l,,0xFF0000`;
  return html`<img class="static-map" img_type="map" src="${map_url}/staticimage/v2?${query}" alt="地图" />`;
}
