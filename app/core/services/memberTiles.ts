import { userInfo } from '../runtime/start';
import type { GridItem } from '../ui/widgets/grid';

/** Who has a tile: everybody, or the people of head office, of branches, of stores, or the managers of stores. */
type Role = 'all' | 'company' | 'branch' | 'depot' | 'depot_manager';

/** Something that staff do for a member. Its tile carries the code as the attribute `type`. */
export interface MemberTile extends GridItem {
  code: string;
  role: Role;
}

/** A tile in one line: its text, the class of its icon, and who has it unless it's everybody. */
type Row = [itemText: GridItem['itemText'], iconClass: string, role?: Role];

const tiles = new Map<string, MemberTile>();
const roles: Record<string, Role[]> = { 0: ['all', 'company'], 1: ['all', 'branch'], 2: ['all', 'depot'] };

/** What can be done for a member, in the order in which it shows. `onCommonVipOpClick` does it. */
export const VipOpts = {
  register(table: Record<string, Row>): void {
    for (const [code, [itemText, iconClass, role = 'all']] of Object.entries(table)) VipOpts.add(code, { itemText, iconClass, role });
  },

  /** Of a tile that is known, only what is given changes. */
  add(code: string, change: Partial<MemberTile>): void {
    const former = tiles.get(code);
    const attr = { ...former?.attr, ...change.attr, type: code };
    tiles.set(code, { role: 'all', ...former, ...change, code, attr });
  },

  remove: (...codes: string[]): void => codes.forEach((code) => tiles.delete(code)),

  /** Puts these first. */
  sort(codes: string[]): void {
    const former = new Map(tiles);
    tiles.clear();
    for (const code of [...codes, ...former.keys()]) if (former.has(code)) tiles.set(code, former.get(code)!);
  },

  getVipOptions: (): MemberTile[] => structuredClone([...tiles.values()]),

  /** Those that the user has. `checkStoreManager` tells whether he is a `depot_manager`. */
  getVipOptionsByUser({ depot_manager = false } = {}): MemberTile[] {
    const own = roles[String(userInfo?.USERTYPE)] ?? ['all'];
    const isManager = depot_manager && own.includes('depot');
    return VipOpts.getVipOptions().filter(({ role }) => own.includes(role) || (isManager && role === 'depot_manager'));
  },
};
