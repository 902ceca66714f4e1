import { basePage, changePage, Lang, type ServerRecord, Vek, VekApiUI } from 'core';
import { type filterPanel, type FilterValue, rowsOf, text } from 'kit';

/** The entries of a dictionary as a group's values. One without a name isn't offered. */
export const valuesOf = (entries: unknown): Required<Pick<FilterValue, 'name' | 'value'>>[] =>
  rowsOf(entries)
    .map((entry) => ({ name: text(entry, 'dict_name'), value: text(entry, 'dict_code') }))
    .filter(({ name }) => name);

/** Some editions have a word of their own for the kind of a style. */
export const sortTitle = (): string => Lang.get('KUAN_SHI_LEI_BIE') ?? '款式类别';

/** Opens a filter panel over the window. Undefined when the user leaves it without confirming. */
export async function askFilter(url: string, name: string, params: object): Promise<ServerRecord | undefined> {
  const answer = await VekApiUI.ask({ url, name, eventName: `on${name}Choosed`, params: { ...params } });
  return Vek.isObject(answer) ? answer : undefined;
}

/** Has the panel's "重置" ask the server for its groups anew: the dictionaries may have changed since it opened. */
export function readAnewOnReset(): void {
  const panel = basePage<ReturnType<typeof filterPanel>>();
  changePage<ReturnType<typeof filterPanel>>({
    reset() {
      panel.reset();
      panel.drawAll();
    },
  });
}
