import { existsSync, readFileSync } from 'node:fs';

/** The icon that head office gave to a topic of study, for a name such as "topic-scissors". */
export function drawTopic(name: string): string | undefined {
  const sign = /^topic-([a-z-]+)$/.exec(name)?.[1];
  const file = `node_modules/@phosphor-icons/core/assets/duotone/${sign}-duotone.svg`;
  if (!sign || !existsSync(file)) return undefined;
  const placed = readFileSync(file, 'utf8').replace('<svg ', '<svg x="22" y="22" width="52" height="52" style="color:#5e537e" ');
  return `<rect width="96" height="96" rx="30" fill="#ebeaef"/>${placed}`;
}
