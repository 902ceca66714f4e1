import { answer } from '../../runtime/callbacks';
import { filledLate } from '../../runtime/filledLate';
import { userInfo } from '../../runtime/start';
import { Vek } from '../../runtime/Vek';
import type { GridItem } from '../../ui/widgets/grid';

/** The users who see a tile: all, those of head office, of branches or of stores, or only store managers. */
type Role = 'all' | 'company' | 'branch' | 'depot' | 'depot_manager';

/** Something that staff can do for a member, and its tile. The tile has the code as the attribute `type`. */
interface VipOption extends GridItem {
  code: string;
  attr: Record<string, unknown>;
  role: Role;
  /** The position among the tiles, set by `sort`. */
  index?: number;
}

/**
 * A tile in short form: its text, the classes of its icon and of the icon's background, and who sees the tile; without
 * the last all users do.
 */
type Row = [itemText: GridItem['itemText'], iconClass: string, iconBgClass: string, role?: Role];

/** The operations by code, in the order of their tiles. */
const { enter, known: options } = filledLate(new Map<string, VipOption>());
const roleOfType: Record<string, Role> = { 0: 'company', 1: 'branch', 2: 'depot' };

const byIndex = (a: VipOption, b: VipOption) => (a.index === undefined || b.index === undefined ? 0 : a.index - b.index);

/** One operation; with true all of them by code. */
function getInfo(code?: string): VipOption | undefined;
function getInfo(all: true): Record<string, VipOption>;
function getInfo(code?: string | true) {
  if (code === true) return structuredClone(Object.fromEntries(options()));
  const option = structuredClone(options().get(code ?? ''));
  if (option?.win_name) option.attr.op ??= option.win_name;
  return option;
}

/**
 * Everything that staff can do for a member. `onCommonVipOpClick` carries it out. All operations that are returned are
 * copies.
 */
export const VipOpts = {
  register(table: Record<string, Row>): void {
    enter(() => {
      for (const [code, [itemText, iconClass, iconBgClass, role]] of Object.entries(table)) {
        VipOpts.add(code, { itemText, iconClass, iconBgClass, role });
      }
    });
  },

  /** Adds an operation, or changes the given fields of a known one, which keeps its position. */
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

  /** Puts the tiles in the order of these codes, unless they have a position already. All other tiles follow. */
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

  /** All operations, regardless of the user. */
  getVipOptions: (): VipOption[] => VipOpts.getList(),

  /** The operations for the short row of tiles. If the edition lacks one, its place stays empty. */
  getVipOptions2: (): (VipOption | undefined)[] =>
    ['call', 'sms', 'wechat', 'concern', 'scoreCoupon', 'plan', 'insert', 'vip_infos'].map((code) => getInfo(code)),

  /** The operations that the user may see. `depot_manager` tells whether the user manages a store; find out with `mayManage`. */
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
