import type { Database } from '../server/database';
import { byId } from '../server/lookup';
import type { Ask } from '../server/service';
import type { Style, StyleClass } from './tables/goods';

/** An entry of a dictionary, such as a brand or a season. */
export interface Entry {
  code: string;
  name: string;
}

export const seasons = ['春季', '夏季', '秋季', '冬季'];
export const mainClasses: Record<string, StyleClass['shape'][]> = {
  上装: ['top', 'shirt', 'knit'],
  外套: ['coat', 'down'],
  裙装: ['dress', 'skirt'],
  裤装: ['trousers'],
  配饰: ['bag', 'scarf', 'hat'],
};

const numbered = (names: string[], at: number): Entry => ({ code: String(at + 1), name: names[at] });

/** Makes a trait that finds the group to which a style's shape belongs. */
function among(groups: Record<string, StyleClass['shape'][]>) {
  const [names, shapes] = [Object.keys(groups), Object.values(groups)];
  return (db: Database, style: Style) => {
    const { shape } = classOf(db, style);
    return numbered(
      names,
      shapes.findIndex((listed) => listed.includes(shape)),
    );
  };
}

const classOf = (db: Database, style: Style) => db.styleClasses.find(({ code }) => code === style.classCode)!;
const brandOf = (db: Database, style: Style) => byId(db.brands, style.brandId)!;

/** The traits by which filters and reports tell styles apart. */
export const traits = {
  brandGroup: (db, style) => db.brandGroups.find(({ code }) => code === brandOf(db, style).groupCode)!,
  brand: (db, style) => ({ code: style.brandId, name: brandOf(db, style).name }),
  year: (_, { yearCode }) => ({ code: yearCode, name: `${yearCode}年` }),
  season: (_, { seasonCode }) => numbered(seasons, Number(seasonCode) - 1),
  sex: (_, { sexCode }) => numbered(['男', '女'], Number(sexCode) - 1),
  category: among({
    通勤: ['shirt', 'coat', 'dress', 'skirt'],
    休闲: ['top', 'knit', 'down', 'trousers'],
    配搭: ['bag', 'scarf', 'hat'],
  }),
  sort: (_, { id }) => numbered(['基本款', '时尚款', '形象款'], [0, 0, 1, 0, 1, 2, 1][Number(id.slice(-3)) % 7]),
  kind: among({
    梭织: ['shirt', 'coat', 'down', 'dress', 'skirt', 'trousers'],
    针织: ['top', 'knit', 'scarf'],
    配件: ['bag', 'hat'],
  }),
  styleClass: among(mainClasses),
  subClass: classOf,
} satisfies Record<string, (db: Database, style: Style) => Entry>;

export type Trait = keyof typeof traits;

/** The values that these styles have for a trait, as dictionary entries in the server's spelling. */
export function dictionary(db: Database, styles: Style[], trait: Trait) {
  const entries = new Map(styles.map((style) => traits[trait](db, style)).map(({ code, name }) => [code, name]));
  return [...entries].sort(([a], [b]) => a.localeCompare(b)).map(([DICT_CODE, DICT_NAME]) => ({ DICT_CODE, DICT_NAME }));
}

/** Whether a style fits the filters of a call. `keys` says which trait each key filters by. Values may be codes or names. */
export function traitFilter(ask: Ask, keys: Record<string, Trait>): (style: Style) => boolean {
  const asked = Object.entries(keys)
    .map(([key, trait]) => ({ trait, wanted: ask.list(key) }))
    .filter(({ wanted }) => wanted.length);
  return (style) =>
    asked.every(({ trait, wanted }) => {
      const { code, name } = traits[trait](ask.db, style);
      return wanted.includes(code) || wanted.includes(name);
    });
}

/** The goods tab's filters, for `traitFilter`: `styleFilter` for all goods of a store, `kindFilter` for the chosen brands. */
export const styleFilter = {
  brandGroup: 'brandGroup',
  brandGroupSub: 'brand',
  year: 'year',
  month: 'season',
  category: 'category',
  sort: 'sort',
} as const;
export const kindFilter = { sex: 'sex', kind: 'kind', styleClass: 'styleClass', styleClassSub: 'subClass' } as const;
