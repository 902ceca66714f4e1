/** Asks anew when the tab in view is tapped: its list alone hears only of another tab. */
export const onSameTab = (reload: () => unknown): void =>
  document
    .querySelector('.tabs')!
    .addEventListener('click', ({ target }) => void ((target as Element).closest('.vektab.active') && reload()), true);
