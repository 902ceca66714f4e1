// The switches of the gallery. The chosen edition also applies to the screens in the frames, and is kept when the page
// reloads.
function show(edition: string): void {
  const pages = [document, ...[...document.querySelectorAll('iframe')].map((frame) => frame.contentDocument)];
  for (const page of pages) {
    const link = page?.getElementById('edition');
    if (edition) link?.setAttribute('href', `common_custom_${edition}.css`);
    else link?.removeAttribute('href');
  }
}

const editions = document.querySelector<HTMLSelectElement>('#editions');
const chosen = () => new URLSearchParams(location.search).get('edition') ?? '';
if (editions) {
  editions.value = chosen();
  editions.onchange = () => {
    history.replaceState(null, '', `?edition=${editions.value}`);
    show(editions.value);
  };
  document.querySelector<HTMLSelectElement>('#widths')!.onchange = (event) => {
    document.body.style.setProperty('--phone', `${(event.target as HTMLSelectElement).value}px`);
  };
  addEventListener('load', () => show(editions.value));
}
show(chosen());

// A tap chooses an option or tab, so that the examples react as in the app.
document.addEventListener('click', (event) => {
  const target = event.target as Element;
  const chip = target.closest('.vek-op, .vek-switch');
  if (chip && !chip.matches('.disabled')) chip.classList.toggle('checked');
  const tab = target.closest('.vektab, .common-tab, .order-item, .tabbar-item');
  for (const one of tab?.parentElement?.children ?? []) one.classList.toggle('active', one === tab);
});
