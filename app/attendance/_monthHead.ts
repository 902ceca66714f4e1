import { $ } from 'core';
import { createMonth } from 'kit';
import { monthOf } from './_days';

/**
 * Shows a month's name between two arrows, in the page's `<div class="calendar">`. Answers a function that tells the month,
 * "yyyy-MM".
 */
export function createMonthHead(first: Date, onMove: () => void): () => string {
  let shown = monthOf(first);
  const head = createMonth($('.calendar'), {
    headOnly: true,
    onMove(date) {
      shown = monthOf(date);
      onMove();
    },
  });
  void head.show(first);
  return () => shown;
}
