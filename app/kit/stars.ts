/*
 * Turns a score into a row of five icons with one text label for screen readers.
 */
import { html, type Markup, Vek } from 'core';

/** A rating of 0 to 5 as whole stars. */
export function stars(score: unknown): Markup {
  // Clamps, then rounds down: 4.9 fills 4 stars, 7 fills 5.
  const count = Math.floor(Math.min(5, Math.max(0, Vek.getFloatValue(score))));
  const star = (nth: number) => html`<i class="${nth <= count ? 'icon-star-on' : 'icon-star'}"></i>`;
  return html`<span class="stars" role="img" aria-label="${count}星">${[1, 2, 3, 4, 5].map(star)}</span>`;
}
