// The gallery's switches. A chosen edition also reaches the screens in the frames and stays over a reload.
function show(edition: string): void {
  const href = edition ? `common_custom_${edition}.css` : 'data:text/css,';
  const pages = [document, ...[...document.querySelectorAll('iframe')].map((frame) => frame.contentDocument)];
  for (const page of pages) page?.getElementById('edition')?.setAttribute('href', href);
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

// Enough behaviour to feel the pieces: what can be chosen is chosen by a tap.
document.addEventListener('click', (event) => {
  const target = event.target as Element;
  const chip = target.closest('.vek-op, .vek-switch');
  if (chip && !chip.matches('.disabled')) chip.classList.toggle('checked');
  const tab = target.closest('.vektab, .common-tab, .order-item, .tabbar-item');
  for (const one of tab?.parentElement?.children ?? []) one.classList.toggle('active', one === tab);
});

for (const row of document.querySelectorAll('[data-open]')) row.scrollLeft = row.scrollWidth;
for (const area of document.querySelectorAll<HTMLElement>('[data-fix]')) {
  for (const side of ['left', 'right']) {
    const table = area.querySelector<HTMLElement>(`.fixed-table-${side}`)!;
    for (const part of ['.table-head', '.table-body']) {
      table.querySelector(part)!.replaceChildren(...[...area.querySelectorAll<HTMLElement>(`.table-main ${part} .table-row`)].map((row) => {
        const copy = row.cloneNode() as HTMLElement;
        copy.style.height = `${row.offsetHeight}px`;
        const cell = row.querySelector(`.fixed-cell-${side}`)!;
        copy.append(cell.cloneNode(true));
        cell.classList.add('dn');
        return copy;
      }));
    }
    area.style.setProperty(`padding-${side}`, `${table.offsetWidth}px`);
  }
}
