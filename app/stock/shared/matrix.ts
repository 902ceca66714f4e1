// The quantities of one style on a bill, by colour and size. Each kind of bill has its own codes for them.
import type { ServerRecord } from 'core';
import { rowsOf, text } from 'kit';
import { read } from './changes';

/** The keys of a line. One style can stand on a bill several times, with different sell codes. */
export interface LineKeys {
  p0670_id: string;
  style_id: string;
  stylever_id: string;
  sell_code: string | number;
}

export interface SizeMatrix {
  /** The sizes by the names of their columns, "NUM_" and the size's id, in the server's order. */
  columns: Map<string, ServerRecord>;
  /** One row for each colour. A colour has no field for a size that it doesn't come in. */
  rows: ServerRecord[];
}

/** One colour in one size. */
export interface SkuCell {
  clothing_id: string;
  style_id: string;
  stylever_id: string;
  sell_code: string | number;
  color_id: string;
  color_name: string;
  size_id: string;
  size_name: string;
  /** The quantity as the server has it; it may be empty. */
  num: string;
  col_key: string;
}

/** Removes the code that the server puts in front of the names of colours and stores: "[HZ01]杭州湖滨路店". */
export const withoutCode = (name: string, code: string): string => (code ? name.replace(`[${code}]`, '') : name);

type Columns = SizeMatrix['columns'];
type Ask = (code: string) => ReturnType<typeof read>;

const keysOf = ({ p0670_id, style_id, stylever_id, sell_code }: LineKeys) => ({ p0670_id, style_id, stylever_id, sell_code });

/** The sizes of the lines that were shown so far. They are kept, because unlike the quantities they don't change. */
const known = new Map<string, Columns>();

async function loadColumns(ask: Ask, headsCode: string): Promise<Columns | string> {
  const unknownSizes = (code: string) => `获取商品尺码信息失败[${code}]`;
  const heads = await ask(headsCode);
  const sizeHeads = rowsOf(heads.data?.LIST).filter((head) => text(head, 'HEAD_CODE') === 'NUM_' && text(head, 'HEAD_EXTVALUE'));
  const sizesCode = text(sizeHeads.at(-1), 'HEAD_EXTVALUE');
  if (!heads.success || !/^B\w{3}$/.test(sizesCode)) return unknownSizes(headsCode);
  const sizes = await ask(sizesCode);
  if (!sizes.success) return unknownSizes(sizesCode);
  return new Map(rowsOf(sizes.data).map((size) => [`NUM_${text(size, 'SIZE_ID')}`, size]));
}

/** Loads the matrix of a line, by this kind of bill's codes for column heads and colours. A text says why that has failed. */
export async function loadMatrix(
  line: LineKeys,
  codes: { heads: string; colors: string },
  failed = '获取商品明细数据失败',
): Promise<SizeMatrix | string> {
  const keys = keysOf(line);
  const id = JSON.stringify(keys);
  const ask: Ask = (code) => read(code, keys);
  const [columns, colors] = await Promise.all([known.get(id) ?? loadColumns(ask, codes.heads), ask(codes.colors)]);
  if (typeof columns === 'string') return columns;
  if (columns.size) known.set(id, columns);
  return colors.success ? { columns, rows: rowsOf(colors.data) } : colors.msg || failed;
}

/** All colours in all sizes, colour by colour. */
export function cellsOf({ columns, rows }: SizeMatrix, { style_id, stylever_id, sell_code }: LineKeys): SkuCell[] {
  return rows.flatMap((row) => {
    const color_id = text(row, 'COLOR_ID');
    const color_name = withoutCode(text(row, 'COLOR_NAME'), color_id);
    return [...columns].map(([col_key, size]) => {
      const size_id = text(size, 'SIZE_ID');
      const clothing_id = style_id + color_id + size_id + stylever_id;
      const ids = { clothing_id, style_id, stylever_id, sell_code, color_id, size_id };
      return { ...ids, color_name, size_name: text(size, 'SIZE_NAME'), num: text(row, col_key), col_key };
    });
  });
}
