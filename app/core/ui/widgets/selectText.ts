/**
 * For the event `focus`: selects what stands in the field, so that typing replaces it. Another tap then places the cursor, to
 * correct a digit.
 */
export function selectText({ currentTarget }: { currentTarget: unknown }): void {
  const field = currentTarget as HTMLInputElement;
  field.select();
  // An iPhone would lose the selection when the finger lifts.
  field.addEventListener('mouseup', (event) => event.preventDefault(), { once: true });
}
