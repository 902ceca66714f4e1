import { answer } from '../../runtime/callbacks';
import { filledLate } from '../../runtime/latecomers';
import { userInfo } from '../../runtime/start';
import { Vek } from '../../runtime/Vek';
import type { GridItem } from '../../ui/widgets/grid';

/** Who has a tile: everybody, or the people of head office, of branches, of stores, or the managers of stores. */
type Role = 'all' | 'company' | 'branch' | 'depot' | 'depot_manager';

/** Something that staff do for a member. Its tile carries the code as the attribute `type`. */
interface VipOption extends GridItem {
  code: string;
  attr: Record<string, unknown>;
  role: Role;
  /** Its place, once `sort` has given it one. */
  index?: number;
}

/** A tile in one line: its text, the classes of its icon and of the icon's ground, and who has it unless it's everybody. */
type Row = [itemText: GridItem['itemText'], iconClass: string, iconBgClass: string, role?: Role];

/** By code, in the order in which they show. */
const { enter, known: options } = filledLate(new Map<string, VipOption>());
const roleOfType: Record<string, Role> = { 0: 'company', 1: 'branch', 2: 'depot' };

const byIndex = (a: VipOption, b: VipOption) => (a.index === undefined || b.index === undefined ? 0 : a.index - b.index);

/** One operation, or with true all of them by code. */
function getInfo(code?: string): VipOption | undefined;
function getInfo(all: true): Record<string, VipOption>;
function getInfo(code?: string | true) {
  if (code === true) return structuredClone(Object.fromEntries(options()));
  const option = structuredClone(options().get(code ?? ''));
  if (option?.win_name) option.attr.op ??= option.win_name;
  return option;
}

/** What can be done for a member. `onCommonVipOpClick` does it. Whoever reads operations gets copies. */
export const VipOpts = {
  register(table: Record<string, Row>): void {
    enter(() => {
      for (const [code, [itemText, iconClass, iconBgClass, role]] of Object.entries(table)) {
        VipOpts.add(code, { itemText, iconClass, iconBgClass, role });
      }
    });
  },

  /** Of an operation that is known, only what is given changes, and it keeps its place. */
  add(code: string, data: Partial<VipOption>): VipOption | undefined {
    if (typeof code !== 'string' || !Vek.isObject(data)) return undefined;
    const merged: Partial<VipOption> = Vek.extend(structuredClone(options().get(code)) ?? {}, data, true);
    const option = { ...merged, code, attr: { ...merged.attr, type: code }, role: merged.role || 'all' };
    options().set(code, option);
    return option;
  },

  remove: (...codes: string[]): void => codes.forEach((code) => options().delete(code)),

  clear(callback?: () => unknown): void {
    options().clear();
    answer(callback);
  },

  /** Gives these operations their places, unless they have one. All others follow. */
  sort(order?: string[]): void {
    for (const [index, code] of (Array.isArray(order) ? order : []).entries()) {
      const option = options().get(code);
      if (option) option.index ??= index;
    }
    const all = [...options().values()];
    const last = Math.max(-1, ...all.map(({ index }) => index ?? -1));
    for (const option of all) option.index ??= last + 1;
    options().clear();
    for (const option of all.sort(byIndex)) options().set(option.code, option);
  },

  getInfo,
  getList: (): VipOption[] => structuredClone([...options().values()]),
  getCount: (): number => options().size,
  getRoleOptions: (role?: string): VipOption[] => VipOpts.getList().filter((option) => option.role === role),

  /** All of them, whoever the user is. */
  getVipOptions: (): VipOption[] => VipOpts.getList(),

  /** The short list. What the edition lacks leaves its place empty. */
  getVipOptions2: (): (VipOption | undefined)[] =>
    ['call', 'sms', 'wechat', 'concern', 'scoreCoupon', 'plan', 'insert', 'vip_infos'].map((code) => getInfo(code)),

  /** Those that the user has. `mayManage` tells whether he is a `depot_manager`. */
  getVipOptionsByUser({
    depot_manager,
    callback,
  }: { depot_manager?: boolean; callback?: (own: VipOption[]) => unknown } = {}): VipOption[] {
    const role = roleOfType[String(userInfo?.USERTYPE)];
    const roles = ['all', role, role === 'depot' && depot_manager ? 'depot_manager' : undefined];
    const own = roles.flatMap((one) => VipOpts.getRoleOptions(one)).sort(byIndex);
    answer(callback, own);
    return own;
  },
};
