/** The keys Up and Down move the focus from row to row, and from anywhere else to the first row. */
export function moveFocus(event: JQuery.KeyDownEvent, rows: JQuery): void {
  const step = { ArrowDown: 1, ArrowUp: -1 }[event.key as string];
  if (!step) return;
  event.preventDefault();
  rows
    .eq(Math.max(0, rows.index(document.activeElement!) + step))
    .attr('tabindex', 0)
    .trigger('focus');
}
