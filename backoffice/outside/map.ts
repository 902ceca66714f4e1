import type { IncomingMessage, ServerResponse } from 'node:http';
import { send } from '../server/http';
import { random } from '../server/random';

/** The only access key that this demo service accepts. */
export const mapKey = 'demo'.repeat(8);

/** Plays the map service: made-up streets with a marker in the middle. The same position always gives the same streets. */
export function answerMap(_request: IncomingMessage, response: ServerResponse, { pathname, searchParams }: URL): void {
  if (!pathname.endsWith('/staticimage/v2') || searchParams.get('ak') !== mapKey) return void response.writeHead(403).end();
  const chance = random(searchParams.get('center') ?? '');
  const blocks: string[] = [];
  for (let y = -50; y < 190; y += 40) {
    for (let x = -40, width = 0; x < 320; x += width + 7) {
      width = chance.between(34, 72);
      const fill = chance.pick(['#e4e6ea', '#e4e6ea', '#e4e6ea', '#ebe7df', '#d5e8d0']);
      blocks.push(`<rect x="${x}" y="${y}" width="${width}" height="33" rx="3" fill="${fill}"/>`);
    }
  }
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 280 140" width="560" height="280">
    <rect width="280" height="140" fill="#fafafa"/>
    <g transform="rotate(${chance.between(-14, 14)} 140 70)">${blocks.join('')}<path d="M-40 106.5h360" stroke="#f8dfa0" stroke-width="7"/></g>
    <path d="M140 72c-7-9-10-13-10-18a10 10 0 0 1 20 0c0 5-3 9-10 18z" fill="#e02020"/><circle cx="140" cy="54" r="3.5" fill="#fff"/>
  </svg>`;
  send(response, 'image/svg+xml', picture, { 'Cache-Control': 'max-age=86400' });
}
