// Lets the clerk choose the store that gets the goods of a transfer.
import { VekApi, VekApiUI } from 'core';
import { text } from 'kit';
import { withoutCode } from './matrix';

interface ChosenStore {
  id: string;
  /** The store's name with its code in front, as heads of bills show it. */
  label: string;
}

/** A store's name without the code that labels have in front. */
export const nameAlone = (label: string): string => label.replace(/^\[.*?]/, '');

const frame = 'chooseDBFHGetDepot';

/** Asks for a store. `chosen` is the one that the bill has now, if any; the list is first searched by its name. */
export async function chooseStore(chosen: { id: string; label: string }): Promise<ChosenStore | undefined> {
  const params = {
    title: '选择店铺',
    eventName: `on${frame}Choosed`,
    content: '',
    get_department_id: chosen.id,
    depot_id: VekApi.getLoginUser().DEPARTID,
    searchstr: nameAlone(chosen.label),
  };
  const store = await VekApiUI.ask({ url: 'html/order/allocation/choose_get_depot', name: frame, params });
  const id = text(store, 'DEPARTMENT_ID');
  if (!id) return undefined;
  const code = text(store, 'DEPARTMENT_USER_ID');
  const name = withoutCode(text(store, 'DEPARTMENT_NAME'), code);
  return { id, label: code ? `[${code}]${name}` : name };
}
