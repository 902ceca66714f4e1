/** Loads anew when the user taps the tab that is already open, because the list reacts only to a change of the tab. */
export const onSameTab = (reload: () => unknown): void =>
  document
    .querySelector('.tabs')!
    .addEventListener('click', ({ target }) => void ((target as Element).closest('.vektab.active') && reload()), true);
