import { $, definePage, html, type Markup } from 'core';
import { draw } from 'kit';
import { countedOn, keyOf, type Kind, type View } from './_kinds';
import templates from './_strips.html';

/** The number of cards in the first line; the others are folded away. */
const inLine = 4;

$(document.body).append(templates);

const countOf = (view: View): Markup => html`<span count="${keyOf(view)}">-</span>`;

export function drawCards(kinds: Kind[]): void {
  draw($('<div class="cards">').appendTo('.views'), 'card', kinds, (kind) => {
    const counted = countedOn(kind);
    return {
      color: kind.color,
      count: countOf(counted.at(-1)!),
      remark: kind.remark ?? html`${counted.map((view) => html`<span>${view.name} <b>${countOf(view)}</b></span>`)}`,
    };
  });
  if (kinds.length <= inLine) return;
  $('.views').append('<button type="button" class="views-btn" tap="toggleCards" repeat></button>');
  expandCards(false);
}

export function expandCards(isExpanded: boolean): void {
  $('.cards').toggleClass('expanded', isExpanded);
  $('[tap="toggleCards"]').html(isExpanded ? '收起<i class="icon-up"></i>' : '更多<i class="icon-down"></i>');
}

export function drawViews(views: View[]): void {
  draw('.views', 'view', views, (view) => ({ count: countOf(view) }))
    .children()
    .first()
    .addClass('active');
}

definePage({ toggleCards: () => expandCards(!$('.cards').hasClass('expanded')) });
