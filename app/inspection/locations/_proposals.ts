/*
 * Turns a proposal's state into a tag: `state` picks the look, while the words come from the
 * server's `stateDescribe`.
 */
import { html, type Markup, type ServerRecord } from 'core';
import { text } from 'kit';

/** The states of a proposed position. */
export const State = { waiting: '0', agreed: '1', refused: '2' };

const looks: Record<string, string> = { [State.waiting]: 'waiting', [State.agreed]: 'success', [State.refused]: 'danger' };

export const stateTag = (proposal: ServerRecord): Markup =>
  html`<i class="tag ${looks[text(proposal, 'state')]}">${text(proposal, 'stateDescribe')}</i>`;
