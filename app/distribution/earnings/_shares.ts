import type { ServerRecord } from 'core';
import { text } from 'kit';
import { amountOf } from '../_amounts';

interface Block {
  title: string;
  amount: string;
  lines: { formula: string; owner: string }[];
}

/** The block in which a commission is listed, and the amount of which it is a percentage. */
function placeOf(share: ServerRecord): [block: string, base: string] | undefined {
  const [role, kind] = [text(share, 'DRP_ROLE_CODE'), text(share, 'COMMISSION_TYPE')];
  if (role === 'SMB') return ['SMB佣金', '实销金额'];
  if (role === 'FC' && kind === '0') return ['FC服务佣金', '实销金额'];
  if ((role === 'FC' || role === 'FD') && kind === '1') return ['流量佣金', '实销金额'];
  if (role === 'FCP' && kind === '0') return ['FCP佣金', 'FC服务佣金'];
  if (role === 'FCP' && kind === '1') return ['FCP佣金', 'FC流量佣金'];
  return undefined;
}

/** The commissions of a bill, in blocks. Empty blocks are shown too. Stored-value cards bring no service commission. */
export function blocksOf(shares: ServerRecord[], isCard: boolean): Block[] {
  const titles = ['FC服务佣金', '流量佣金', 'FCP佣金', 'SMB佣金'].slice(isCard ? 1 : 0);
  const blocks = new Map(titles.map((title) => [title, { title, amount: '', lines: [] } as Block]));
  for (const share of shares) {
    const [title = '', base] = placeOf(share) ?? [];
    const block = blocks.get(title);
    if (!block) continue;
    const formula = `${base}(${amountOf(share, 'TOTAL_SUM')})*${amountOf(share, 'COMMISSION_RATE')}%`;
    // A later record with the same base replaces the earlier one.
    block.lines = [
      ...block.lines.filter((line) => !line.formula.startsWith(`${base}(`)),
      { formula, owner: `归属于${text(share, 'NAME')}` },
    ];
    block.amount = amountOf(share, title === 'FCP佣金' ? 'FCP_COMM' : 'COMMISSION');
  }
  return [...blocks.values()];
}
