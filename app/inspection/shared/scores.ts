import { $, html } from 'core';

/** Fills a row of chips with the scores from 1 to 10. A second tap takes the choice back where the row has `empty="1"`. */
export function drawScores(at: string): void {
  const scores = Array.from({ length: 10 }, (_, below) => below + 1);
  $(at).html(html`${scores.map((score) => html`<span class="vek-op" tap="onVekOpClick" val="${score}">${score}</span>`)}`);
}
