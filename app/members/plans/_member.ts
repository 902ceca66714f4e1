import { $ } from 'core';
import { draw } from 'kit';
import markup from './_member.html';
import { lookOf, member } from './_plans';

$(document.body).append(markup);

/** Shows the member whom the page is about. If the page is about one plan, the plan's state is shown too. */
export function showMember(msg = ''): void {
  draw('.member', 'member', { ...member, msg, ...lookOf(msg) });
}
