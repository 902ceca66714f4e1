import { $ } from 'core';
import { draw } from 'kit';
import markup from './_member.html';
import { lookOf, member } from './_plans';

$(document.body).append(markup);

/** Shows whom the page is about, with the state of her plan where it is about one. */
export function showMember(msg = ''): void {
  draw('.member', 'member', { ...member, msg, ...lookOf(msg) });
}
