/*
 * Tells a page where the phone is, which address a position has and whether a route was opened.
 * The choice stored in `memory` decides if `position` fails, gives a fixed place or asks the
 * browser. Addresses come from the known places alone, and `route` lets the user answer on a
 * simulated page.
 */
import type { Location, Position } from '../contract';
import { drawn, h } from '../screen/dom';
import { connected } from '../network/quality';
import { memory } from '../storage/store';
import { refusal } from './permissions';
import { distance, knownPlaces } from './places';
import { button, cancelled, simulatedPage } from './simulated';

/**
 * The position of the phone, chosen in the side panel. "none": the phone can't find its position. "real": the position
 * of this computer.
 */
export type Whereabouts = Position | 'none' | 'real';

/**
 * Without a stored choice, 'null' parses to null and the default on the right applies.
 */
export const whereabouts = (): Whereabouts =>
  JSON.parse(memory.get('position') ?? 'null') ?? (drawn.matches ? knownPlaces[0] : 'real');

export const setWhereabouts = (at: Whereabouts): void => void memory.set('position', JSON.stringify(at));

/**
 * Never rejects: a failure becomes an answer with `ok: false`. Code 1 means permission denied; a
 * timeout and an unavailable position share the other text.
 */
const realPosition = () =>
  new Promise<Awaited<ReturnType<Location['position']>>>((resolve) => {
    if (!navigator.geolocation) return resolve({ ok: false, error: '这个浏览器不能定位' });
    navigator.geolocation.getCurrentPosition(
      ({ coords: { longitude, latitude, accuracy } }) => resolve({ ok: true, longitude, latitude, accuracy }),
      ({ code }) => resolve({ ok: false, error: code === 1 ? '没有允许使用位置' : '暂时无法定位' }),
      { enableHighAccuracy: true, timeout: 10_000 },
    );
  });

export const location: Location = {
  async position() {
    // Comes before the choice is read, so a simulated place also needs the permission.
    const refused = await refusal('location');
    if (refused) return refused;
    const at = whereabouts();
    if (at === 'none') return { ok: false, error: '暂时无法定位' };
    if (at === 'real') return realPosition();
    return { ok: true, longitude: at.longitude, latitude: at.latitude, accuracy: at.accuracy ?? 10 };
  },
  async address(at) {
    if (!connected()) return { ok: false, error: '', code: 'NETWORK_ERROR' };
    // Takes the first place within 3 km in list order, not the nearest. This suffices while the
    // places lie in different cities.
    const near = knownPlaces.find((place) => distance(place, at) < 3000);
    if (!near) return { ok: false, error: '', code: 3 };
    const { province, city, district, street, number } = near;
    // Where province and city are equal the name is written once: 上海市黄浦区南京东路300号, but
    // 广东省广州市越秀区北京路168号.
    const address = `${province === city ? '' : province}${city}${district}${street}${number}`;
    return { ok: true, address, province, city, district, street, number };
  },
  async route(to) {
    // An unknown position doesn't stop the route; it only changes the line about the distance.
    const here = await location.position();
    const far = here.ok ? `距离约 ${(distance(here, to) / 1000).toFixed(1)} 公里` : '不知道当前位置';
    const opened = await simulatedPage('地图', false, (answer) => [
      h('strong', { className: 'large' }, to.name ?? '目的地'),
      h('p', { className: 'soft' }, `${to.longitude.toFixed(5)}, ${to.latitude.toFixed(5)}`),
      h('p', {}, far),
      h(
        'div',
        { className: 'choices' },
        button('已打开导航', () => answer(true), 'primary'),
        button('没有安装地图', () => answer(false)),
      ),
    ]);
    return opened ? { ok: true } : cancelled('没有打开地图');
  },
};
