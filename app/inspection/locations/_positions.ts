import { html, type Markup, type ServerRecord } from 'core';
import { text } from 'kit';
import { storeCard } from '../shared/storeCard';

/** A store with its position on the map. */
export const positionCard = (store: ServerRecord, side?: Markup): Markup =>
  storeCard(store, {
    more: html`<div class="row-line">当前经度: ${text(store, 'LOC_X')}</div>
      <div class="row-line">当前纬度: ${text(store, 'LOC_Y')}</div>`,
    side,
  });
