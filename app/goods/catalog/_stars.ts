/*
 * Draws a score as five icons, of which 3.9 fills three, 7 all five and -1 none.
 */
import { html, type Markup, Vek } from 'core';

const scores = [1, 2, 3, 4, 5];

/** A rating as whole stars. */
export function stars(score: unknown): Markup {
  const count = Math.floor(Vek.getFloatValue(score));
  const icons = scores.map((nth) => html`<i class="${nth <= count ? 'icon-star-on' : 'icon-star'}"></i>`);
  return html`<span class="stars">${icons}</span>`;
}
