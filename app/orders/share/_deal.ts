import { html, type Markup, type ServerRecord } from 'core';
import { number, stateLook, text } from 'kit';
import { sumsOf } from '../_goods';

export const shop = 'keloBrelService.service.wechatshop';
/** The service that tells who gets the store's lines of a deal, and how they were shipped. */
export const deliveries = `${shop}.QueryDretailLogisticInfoService`;

/** Sent when the store's shipment of a deal has been recorded. */
export const shipped = 'onShareOrderLogiscs';

const storeStates: Record<string, string> = { 1: '待处理', 2: '已完成' };

/** Tells who ships a line of a deal. If other channels ship a part of it, only that part counts. */
export function shippingOf(line: ServerRecord) {
  const byChannel = number(line, 'channelSubNum') > 0;
  const byStore = !byChannel && number(line, 'localSubNum') > 0;
  const part = byChannel ? 'channel' : 'local';
  return {
    byChannel,
    byStore,
    shipper: byChannel ? '全渠道' : byStore ? '本店' : text(line, 'style_send_type'),
    state: byChannel ? text(line, 'channelStateNote') : (storeStates[text(line, 'localState')] ?? ''),
    /** "1": the store has to ship the line, "2": it has done so; empty when others ship it. */
    storeState: number(line, 'channelSubNum') < 1 ? text(line, 'localState') : '',
    sums: byChannel || byStore ? sumsOf(line, `${part}SubSsum`, `${part}SubNum`) : html``,
  };
}

export const shippingTags = (shipper: string, state: string): Markup =>
  html`<div class="tags">${shipper && html`<i class="tag">${shipper}</i>`}${state && html`<i class="tag ${stateLook(state)}">${state}</i>`}</div>`;
