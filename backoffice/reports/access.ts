import { maySee } from '../stores/staff';
import { type Ask, Refusal } from '../server/service';
import type { Store } from '../stores/tables/places';

/** The store whose sales the call asks for. The caller has to be allowed to see it. */
export function storeOfSales(ask: Ask): Store {
  const { store } = ask;
  if (!store) throw new Refusal('店铺不存在');
  if (!maySee(ask, store.id)) throw new Refusal('没有该店铺的权限');
  return store;
}
