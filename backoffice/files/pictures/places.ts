/*
 * Draws a store front and a brand logo as SVG fragments, and passes on the shop scenes from its
 * neighbour. The front takes its colours from draws seeded with the id, whereas the logo computes
 * its colour from the id directly.
 */
import { random } from '../../server/random';

const paints = ['#2f5145', '#27375c', '#a9472f', '#6f5a8a', '#3f4550', '#8a6a3f', '#417d86'];
const garments = ['#b9817b', '#8fb8dc', '#ecd48b', '#2b2b2e', '#a8b98a', '#f3ecdf', '#52759c', '#9c6234'];

/** A shop front with the store's name on its sign. */
export function drawStore(id: string, name: string): string {
  const chance = random(`front ${id}`);
  const paint = chance.pick(paints);
  // Eight stripes of 16.5 run from x 14 to 146, exactly as wide as the sign above them.
  const stripes = Array.from(
    { length: 8 },
    (_, at) => `<path d="M${14 + at * 16.5} 52h16.5v9a8.25 7 0 0 1-16.5 0z" fill="${at % 2 ? '#fff' : paint}"/>`,
  ).join('');
  const dolls = [30, 46, 108, 124]
    .map(
      (x) =>
        `<circle cx="${x}" cy="76" r="3.4" fill="#e9d3c0"/><path d="M${x - 6} 82h12l2 20h-16z" fill="${chance.pick(garments)}"/>`,
    )
    .join('');
  return `<path fill="#dbe6ec" d="M0 0H160V120H0Z"/><path fill="#cfc8bd" d="M0 108H160V120H0Z"/><path fill="#f2ede4" d="M10 16H150V108H10Z"/>
<path fill="${paint}" d="M14 22H146V48H14Z"/><text x="80" y="40" fill="#fff" font-size="14" font-family="sans-serif" text-anchor="middle">${name}</text>
<path fill="#bcd3dc" d="M18 60H62V106H18ZM98 60H142V106H98Z"/>${dolls}<path fill="#8fa9b3" d="M68 62H92V108H68Z"/><path stroke="#fff" d="M80 62V108"/>${stripes}`;
}

/** A brand's logo: its first letter on a colour. */
export function drawBrand(id: string, name: string): string {
  // Expects an id made of digits. With seven paints, "9" gives 9 % 7 = 2, the third paint, and
  // consecutive ids differ.
  const paint = paints[Number(id) % paints.length]!;
  return `<path fill="${paint}" d="M0 0H96V96H0Z"/><circle cx="48" cy="48" r="34" fill="none" stroke="#fff" stroke-opacity=".5"/>
<text x="48" y="60" fill="#fff" font-size="36" font-family="serif" text-anchor="middle">${name.slice(0, 1)}</text>`;
}

export { drawScene, sceneOf } from './scenes';
