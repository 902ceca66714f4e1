import { createHash } from 'node:crypto';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { couriers } from '../orders/tables/parcels';
import { day } from '../server/days';
import { sendJson } from '../server/http';

/** The key that the lookup service has issued to the app. It only works for this demo service. */
export const courierKey = '3f9c1d7a52e84b06a1c5d2e97b40f8c3';

/** The demo's steps of a delivery, the latest first: how many days ago, at what time, and what happened. */
const trace = [
  [0, '00:42:10', '快件已到达收件地营业点，等待派送'],
  [1, '19:26:45', '快件已从杭州转运中心发出'],
  [1, '06:03:12', '快件已到达杭州转运中心'],
  [2, '22:48:30', '快递员已揽收'],
] as const;

/** Plays the service that traces parcels. It knows all numbers that begin like those of our couriers. */
export function answerCourier(_request: IncomingMessage, response: ServerResponse, { pathname, searchParams }: URL): void {
  if (pathname !== '/courier/api/getkuaidismart') return void response.writeHead(404).end();
  const signed = ['com', 'nu', 'time'].map((name) => name + (searchParams.get(name) ?? '')).join('');
  const token = createHash('md5').update(`${signed}${courierKey}`).digest('hex');
  if (searchParams.get('token') !== token) return sendJson(response, { errmsg: '签名错误', data: {} });

  const courier = couriers.find(({ id }) => searchParams.get('nu')?.startsWith(id));
  if (!courier) return sendJson(response, { errmsg: '该单号暂无物流记录', data: {} });
  const points = trace.map(([ago, time, context]) => ({ time: `${day(-ago)} ${time}`, context }));
  sendJson(response, { errmsg: '', data: { com: courier.id, com_CN: courier.name, data: points } });
}
