/*
 * Turns a picture name into the SVG markup of a slightly tilted slip, or into undefined when the
 * name does not begin with a known kind and a hyphen.
 */
import { random } from '../../server/random';

const titles: Record<string, string> = { receipt: '销售小票', waybill: '快递面单' };

/** A photo of a printed slip on the counter, for a name such as "receipt-600001". */
export function drawPaper(name: string): string | undefined {
  const title = titles[/^(receipt|waybill)-/.exec(name)?.[1] ?? ''];
  if (!title) return undefined;
  const chance = random(name);
  // The widest row ends at x 32 + 38 = 70, short of the second column at 78.
  const lines = Array.from({ length: 7 }, (_, at) => `M32 ${52 + at * 8}h${chance.between(18, 38)}M78 ${52 + at * 8}h10`);
  const bars = Array.from({ length: 18 }, (_, at) => `M${33 + at * 3} 114h${chance.between(1, 2)}v16h-${chance.between(1, 2)}z`);
  return `<path fill="#b99a76" d="M0 0H120V160H0Z"/><g transform="rotate(${chance.between(-5, 5)} 60 80)">
<path fill="#fbfaf6" d="M24 14H96V146H24Z"/><path stroke="#9a9a9a" stroke-width="2" d="${lines.join('')}"/><path d="${bars.join('')}"/>
<text x="60" y="38" font-size="11" font-family="sans-serif" text-anchor="middle">${title}</text></g>`;
}
