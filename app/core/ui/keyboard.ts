import $ from 'jquery';

// Whoever works without touch reaches what can be tapped, and doesn't lose his place.

/** What the keyboard reaches by itself. */
const native = 'a[href], button, input, select, textarea, [contenteditable], [tabindex]';

/** Tab goes round in a dialog: beyond its ends lies the page that it covers. */
function stayInDialog(event: KeyboardEvent): void {
  const dialog = $('[role="dialog"]:visible').last();
  const stops = dialog.find(native).not(':disabled, [tabindex="-1"]').filter(':visible');
  if (!event.shiftKey && stops.last().is(event.target as Element)) dialog.trigger('focus');
  if (!event.shiftKey || !dialog.add(stops.first()).is(event.target as Element)) return;
  event.preventDefault();
  stops.last().trigger('focus');
}

document.addEventListener('keydown', (event) => {
  if (event.key === 'Tab') {
    // Only now, so that rows drawn a moment ago are among them. For the mask of a pop-up there is Escape.
    $('[tap]').not(`${native}, .dialog-mask`).attr('tabindex', 0);
    stayInDialog(event);
  }
  const element = event.target as HTMLElement;
  if ((event.key !== 'Enter' && event.key !== ' ') || !element.matches('[tap]:not(a, button, input, select, textarea)')) return;
  event.preventDefault();
  element.click();
});

/**
 * Answers a function that gives the keyboard back to what has it now, unless it has gone elsewhere on purpose. A box to
 * type in is left out, for the soft keyboard would come up.
 */
export function rememberFocus(): () => void {
  const [element] = $(document.activeElement as HTMLElement).not('input:not([readonly]), textarea');
  return () => {
    if (document.hasFocus() && document.activeElement === document.body) element?.focus({ preventScroll: true });
  };
}
