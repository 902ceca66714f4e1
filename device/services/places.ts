/*
 * Holds the places that the simulated map can name, and measures how far apart two positions are.
 * The order of the list matters: location.ts uses the first place as a default position, and takes
 * the first one in range for an address.
 */
import type { Position } from '../contract';

interface KnownPlace extends Position {
  name: string;
  province: string;
  city: string;
  district: string;
  street: string;
  number: string;
}

/** The places whose addresses the simulated map knows. */
export const knownPlaces: KnownPlace[] = [
  {
    name: '上海 · 南京东路',
    longitude: 121.4806,
    latitude: 31.2363,
    province: '上海市',
    city: '上海市',
    district: '黄浦区',
    street: '南京东路',
    number: '300号',
  },
  {
    name: '北京 · 王府井大街',
    longitude: 116.4109,
    latitude: 39.9139,
    province: '北京市',
    city: '北京市',
    district: '东城区',
    street: '王府井大街',
    number: '138号',
  },
  {
    name: '广州 · 北京路',
    longitude: 113.2693,
    latitude: 23.1237,
    province: '广东省',
    city: '广州市',
    district: '越秀区',
    street: '北京路',
    number: '168号',
  },
  {
    name: '杭州 · 延安路',
    longitude: 120.1638,
    latitude: 30.2543,
    province: '浙江省',
    city: '杭州市',
    district: '上城区',
    street: '延安路',
    number: '258号',
  },
  {
    name: '成都 · 春熙路',
    longitude: 104.0776,
    latitude: 30.6557,
    province: '四川省',
    city: '成都市',
    district: '锦江区',
    street: '春熙路',
    number: '19号',
  },
];

/** The distance between two positions, in metres. */
export function distance(one: Position, other: Position): number {
  const rad = Math.PI / 180;
  // A degree of longitude gets shorter away from the equator, so it is scaled by the cosine of the
  // mean latitude, about 0.86 at 31°.
  const x = (other.longitude - one.longitude) * rad * Math.cos(((one.latitude + other.latitude) / 2) * rad);
  // Treats the surface as flat, which fits short distances. 0.01° of latitude gives about 1112 m.
  return Math.hypot(x, (other.latitude - one.latitude) * rad) * 6_371_000;
}
