/*
 * Draws the inside of a shop on a 160 by 120 canvas as a string of SVG shapes. drawScene chooses
 * an entry of the scenes table, by a word in the name or else by a sum over its letters, and hands
 * it a generator seeded with the whole name. The entry passes that generator on to its helpers, so
 * the order of their draws is part of the result. Text order is also depth: what comes later
 * covers what came before. The values in places must be keys of scenes.
 */
import { type Random, random } from '../../server/random';

const walls = ['#efe4d6', '#ecdccd', '#e8e2d3', '#e3e1d3', '#f0e0d2'];
const floors = ['#cfae8a', '#c8a98c', '#d6bd9f', '#bfa189'];
const cloths = ['#b5654a', '#d9a066', '#e9d8bd', '#7d8b6a', '#3d4f5c', '#c98b7f', '#f6efe2', '#8c5a3c', '#a9b5a0', '#5b4a44'];
const skins = ['#f1cdb0', '#e9bd9b', '#f5d8c2'];
const hairs = ['#2d2320', '#43302a', '#1f1d20'];

const wood = '#a97c53';
const brass = '#b98f4e';
const dark = '#4a3d35';

/**
 * The text in more is pasted right behind the closing quote of d, so extra attributes must start
 * with a space.
 */
const shape = (fill: string, d: string, more = '') => `<path fill="${fill}" d="${d}"${more}/>`;
/**
 * Without a fill of none, SVG would fill even an open path with black.
 */
const line = (stroke: string, width: number, d: string) =>
  `<path fill="none" stroke="${stroke}" stroke-width="${width}" stroke-linecap="round" d="${d}"/>`;
/**
 * A translucent brown that darkens whatever lies below it, so it has to follow the shape it
 * shades.
 */
const shade = (d: string, opacity = 0.12) => shape('#3b2414', d, ` opacity="${opacity}"`);
const each = (count: number, piece: (at: number) => string) => Array.from({ length: count }, (_, at) => piece(at)).join('');

/** Wall and floor, with the evening sun on them. */
const room = (chance: Random) =>
  `${shape(chance.pick(walls), 'M0 0H160V92H0Z')}${shape(chance.pick(floors), 'M0 90H160V120H0Z')}${shape('#fff', 'M0 88H160V90.5H0Z', ' opacity=".55"')}
${shape('#fff6e0', 'M18 0H58L96 90H44ZM70 0H84L126 90H106Z', ' opacity=".35"')}${shape('#fff6e0', 'M44 90H96L112 120H52ZM106 90H126L146 120H122Z', ' opacity=".2"')}`;

/**
 * The lampshade has its top at y, and the cord runs down to it from the upper edge of the picture.
 * The glow is painted before the shade so that it does not veil the brass.
 */
const lamp = (x: number, y: number) =>
  `${line(dark, 0.7, `M${x} 0V${y}`)}<circle cx="${x}" cy="${y + 8}" r="15" fill="#ffe6a8" opacity=".28"/>${shape(brass, `M${x - 8} ${y + 7}Q${x - 7} ${y} ${x} ${y}Q${x + 7} ${y} ${x + 8} ${y + 7}Z`)}<circle cx="${x}" cy="${y + 7.5}" r="2.4" fill="#fff3cf"/>`;

/**
 * The pot has its middle at x and its bottom at y. The stems start at y - 12, one unit below the
 * rim, and the pot is painted after them to hide their ends.
 */
const plant = (x: number, y: number) =>
  `${line('#5d7350', 1, `M${x} ${y - 12}Q${x - 1} ${y - 24} ${x - 8} ${y - 34}M${x} ${y - 12}V${y - 40}M${x} ${y - 12}Q${x + 2} ${y - 24} ${x + 9} ${y - 31}`)}
${shape('#6f8a61', `M${x} ${y - 26}q-9-8-3-19q8 7 3 19zM${x - 4} ${y - 22}q-13-1-12-13q11 1 12 13zM${x + 4} ${y - 20}q12 0 13-12q-12 0-13 12z`)}${shape('#87a077', `M${x + 1} ${y - 16}q10 3 14-5q-9-5-14 5zM${x - 1} ${y - 14}q-10 3-14-5q9-5 14 5z`)}
${shape('#c98a66', `M${x - 7} ${y - 13}H${x + 7}L${x + 5} ${y}H${x - 5}Z`)}${shade(`M${x + 2} ${y - 13}H${x + 7}L${x + 5} ${y}H${x + 2}Z`)}`;

/** A shirt, a coat or a dress on its hanger. */
function hanging(chance: Random, x: number, y: number): string {
  // The point x, y is the middle of the collar, and long is the distance from there down to the
  // hem.
  const long = chance.between(28, 48);
  const flare = chance.between(0, 3);
  const body = `M${x - 3} ${y}Q${x} ${y + 3} ${x + 3} ${y}L${x + 8} ${y + 4}L${x + 8 + flare} ${y + long}Q${x} ${y + long + 2.5} ${x - 8 - flare} ${y + long}L${x - 8} ${y + 4}Z`;
  // The hook ends at y - 3, the height at which rail draws its bar, so the two offsets belong
  // together.
  return `${line(brass, 0.8, `M${x} ${y + 1}v-4`)}${shape(chance.pick(cloths), body)}${shade(`M${x + 3} ${y}L${x + 8} ${y + 4}L${x + 8 + flare} ${y + long}L${x + 3} ${y + long + 1.5}Z`)}${line('#3b2414', 0.35, `M${x - 3} ${y + 12}L${x - 4} ${y + long - 3}`)}`;
}

/** A pile of folded knitwear. `y` is its bottom. */
const folded = (chance: Random, x: number, y: number, count: number, width = 20) =>
  each(count, (at) => {
    // Piles upwards from y. With y 72 and a count of 4 the tops are 67.4, 62.8, 58.2 and 53.6; a
    // height of 4.4 on a step of 4.6 leaves a thin gap. The shelves scene depends on this, as five
    // pieces take 23 of the 27 units in a compartment.
    const top = y - (at + 1) * 4.6;
    return `<rect x="${x}" y="${top}" width="${width}" height="4.4" rx="2" fill="${chance.pick(cloths)}"/>${shade(`M${x + 1} ${top + 3}h${width - 2}v1.2h-${width - 2}z`, 0.16)}`;
  });

const bag = (x: number, y: number, paint: string) =>
  `${line(dark, 1, `M${x + 4} ${y - 14}Q${x + 8} ${y - 22} ${x + 12} ${y - 14}`)}${shape(paint, `M${x} ${y - 14}H${x + 16}L${x + 17} ${y}H${x - 1}Z`)}${shade(`M${x + 11} ${y - 14}H${x + 16}L${x + 17} ${y}H${x + 11}Z`)}`;

/** A mannequin that wears a coat over trousers or a dress. */
function doll(chance: Random, x: number, y: number): string {
  // The coat is painted after the clothes under it but picked before them. Moving this pick down
  // would change the colours of existing pictures.
  const coat = chance.pick(cloths);
  // Both variants begin above the coat's hem at y - 24, so the coat hides the waist. The trousers
  // end at y - 3 and the dress at y - 9, which leaves the foot of the stand visible.
  const under = chance.chance(0.5)
    ? shape(
        chance.pick(cloths),
        `M${x - 6} ${y - 30}H${x + 6}L${x + 6} ${y - 3}H${x + 1}L${x} ${y - 22}L${x - 1} ${y - 3}H${x - 6}Z`,
      )
    : shape(chance.pick(cloths), `M${x - 6} ${y - 32}H${x + 6}L${x + 10} ${y - 9}H${x - 10}Z`);
  return `<ellipse cx="${x}" cy="${y}" rx="10" ry="1.8" fill="${dark}" opacity=".35"/>${line('#e6d3bf', 2, `M${x} ${y - 1}V${y - 20}`)}<ellipse cx="${x}" cy="${y - 64}" rx="3.6" ry="4.6" fill="#ead9c6"/>${shape('#ead9c6', `M${x - 1.5} ${y - 61}h3v5h-3z`)}
${under}${shape(coat, `M${x - 3} ${y - 57}Q${x} ${y - 54} ${x + 3} ${y - 57}L${x + 9} ${y - 53}L${x + 12} ${y - 32}L${x + 9} ${y - 31}L${x + 8} ${y - 24}H${x - 8}L${x - 9} ${y - 31}L${x - 12} ${y - 32}L${x - 9} ${y - 53}Z`)}${line('#fff', 0.7, `M${x - 3} ${y - 57}L${x} ${y - 47}L${x + 3} ${y - 57}M${x} ${y - 47}V${y - 25}`)}`;
}

function colleague(chance: Random, x: number, y: number): string {
  const [skin, hair, top] = [chance.pick(skins), chance.pick(hairs), chance.pick(cloths)];
  // Either a bun or loose hair. It goes first in the returned string, so the head and clothes
  // painted later lie in front of it.
  const tied = chance.chance(0.5)
    ? `<circle cx="${x}" cy="${y - 71}" r="3.2" fill="${hair}"/>`
    : shape(hair, `M${x - 6.4} ${y - 62}Q${x} ${y - 74} ${x + 6.4} ${y - 62}L${x + 7} ${y - 50}H${x - 7}Z`);
  // The order is legs, neck, top, face and then the front hair, which has to lie on the forehead.
  return `${tied}${shape(dark, `M${x - 7} ${y - 28}H${x + 7}L${x + 6} ${y}H${x + 1}L${x} ${y - 18}L${x - 1} ${y}H${x - 6}Z`)}${shape(skin, `M${x - 2} ${y - 57}h4v6h-4z`)}
${shape(top, `M${x - 3} ${y - 52}Q${x} ${y - 49} ${x + 3} ${y - 52}Q${x + 10} ${y - 51} ${x + 11} ${y - 44}L${x + 12} ${y - 27}H${x + 8}V${y - 24}H${x - 8}V${y - 27}H${x - 12}L${x - 11} ${y - 44}Q${x - 10} ${y - 51} ${x - 3} ${y - 52}Z`)}${line('#3b2414', 0.4, `M${x - 8} ${y - 42}V${y - 28}M${x + 8} ${y - 42}V${y - 28}`)}
<circle cx="${x}" cy="${y - 61}" r="5.4" fill="${skin}"/>${shape(hair, `M${x - 5.8} ${y - 60}Q${x - 6} ${y - 68} ${x} ${y - 67.6}Q${x + 6} ${y - 68} ${x + 5.8} ${y - 60}Q${x + 3} ${y - 65} ${x - 1} ${y - 65}Q${x - 4} ${y - 64} ${x - 5.8} ${y - 60}Z`)}
${line('#7a4a3c', 0.6, `M${x - 1.6} ${y - 58.6}Q${x} ${y - 57.4} ${x + 1.6} ${y - 58.6}`)}<rect x="${x + 2.5}" y="${y - 44}" width="4" height="2" rx=".5" fill="#fff" opacity=".85"/>`;
}

/**
 * Garments hang 12 apart but are at least 16 wide, so the next one covers part of the one before.
 * With from 32 and a count of 7 they hang at x 34 to 106, and the bar runs from 22 to 116. The
 * posts end at 104 whatever y is.
 */
const rail = (chance: Random, from: number, count: number, y = 34) =>
  `${line(brass, 1.8, `M${from - 10} ${y - 3}H${from + count * 12}M${from - 8} ${y - 3}V104M${from + count * 12 - 2} ${y - 3}V104`)}${each(count, (at) => hanging(chance, from + 2 + at * 12, y))}`;

/** What a photo taken in a shop can show. */
const scenes: Record<string, (chance: Random) => string> = {
  // A rail of the season, and what goes with it
  rail: (chance) =>
    `${room(chance)}${shape(wood, 'M28 21H124V23.5H28Z')}${folded(chance, 34, 21, 2)}${folded(chance, 60, 21, 3)}${bag(92, 21, chance.pick(cloths))}${shade('M22 102H122L130 108H26Z')}${rail(chance, 32, 7, 38)}${plant(140, 108)}`,
  // The window in the evening
  window: (chance) =>
    `${shape('#5a4a42', 'M0 0H160V120H0Z')}${shape('#cdb9a3', 'M0 106H160V120H0Z')}${shape('#f6e3c3', 'M12 16H148V102H12Z')}${shape('#e9cfa8', 'M12 88H148V102H12Z')}${shape(chance.pick(cloths), 'M60 22H100V88H60Z', ' opacity=".45"')}
${lamp(36, 24)}${lamp(124, 24)}${doll(chance, 44, 98)}${doll(chance, 80, 98)}${doll(chance, 116, 98)}${shape('#fff', 'M20 16H44L16 76V16ZM62 16H70L30 102H22Z', ' opacity=".16"')}${line('#3a2f2a', 2, 'M12 16H148V102H12Z')}${shape('#ffe9bd', 'M18 106H142L152 120H8Z', ' opacity=".45"')}`,
  // A table in the middle of the shop
  island: (chance) =>
    `${room(chance)}${lamp(56, 20)}${lamp(104, 20)}${shade('M24 108H138L146 113H18Z')}${line(wood, 3, 'M34 78V108M126 78V108')}${shape('#c4966a', 'M20 72H140V78H20Z')}${shade('M20 76H140V78H20Z', 0.2)}
${folded(chance, 27, 72, 4, 24)}${folded(chance, 55, 72, 3, 24)}${folded(chance, 109, 72, 5, 24)}${shape('#f4ece0', 'M88 72q-5-8 1-15h6q6 7 1 15z')}${line('#7b8f6b', 0.9, 'M91 57Q88 46 83 40M92 57V36M93 57Q96 46 101 42')}<g fill="#d98f7a"><circle cx="83" cy="39" r="3.4"/><circle cx="92" cy="34" r="3.8"/><circle cx="101" cy="41" r="3"/></g>`,
  fitting: (chance) => {
    // Picked before room draws the wall and the floor. Inlining it into the string would shift
    // those draws too.
    const curtain = chance.pick(cloths);
    return `${room(chance)}${line(brass, 1.8, 'M8 16H84')}${shape(curtain, 'M12 17H46Q42 60 47 102H12Z')}${each(5, (at) => shade(`M${16 + at * 6.4} 17h2.4q-1 44 .6 85h-3z`, 0.13))}${hanging(chance, 66, 24)}
<ellipse cx="116" cy="106" rx="24" ry="2.4" fill="#3b2414" opacity=".14"/><rect x="96" y="18" width="40" height="86" rx="20" fill="${brass}"/><rect x="98" y="20" width="36" height="82" rx="18" fill="#dfe7e4"/>${shape('#fff', 'M103 42L122 22Q130 25 132 32L99 72Z', ' opacity=".5"')}
${shape(chance.pick(cloths), 'M56 88H82Q84 88 84 91V94H54V91Q54 88 56 88Z')}${line(wood, 1.8, 'M58 94L56 108M80 94L82 108')}`;
  },
  // Knitwear in its shelves
  shelves: (chance) =>
    `${room(chance)}${shade('M16 104H146L150 108H14Z')}${shape('#b98b61', 'M18 12H142V104H18Z')}${each(9, (at) => {
      const [x, y] = [21 + (at % 3) * 40.4, 15 + Math.trunc(at / 3) * 29.4];
      return `${shape('#8f6744', `M${x} ${y}h37.6v27h-37.6z`)}${shape('#ffe9bf', `M${x} ${y}h37.6v5h-37.6z`, ' opacity=".35"')}${
        at === 4 ? bag(x + 10.5, y + 27, chance.pick(cloths)) : folded(chance, x + 4, y + 27, chance.between(3, 5), 29)
      }`;
    })}`,
  // The colleague stands on y 112, the foot of the counter, and is painted before it. The counter
  // therefore hides the body below y 72; in the other order the legs would show in front.
  till: (chance) =>
    `${room(chance)}${shape(wood, 'M20 40H66V42H20ZM20 58H66V60H20Z')}${folded(chance, 24, 40, 2, 16)}${bag(46, 40, chance.pick(cloths))}${folded(chance, 44, 58, 2, 18)}${lamp(60, 14)}${lamp(92, 14)}${lamp(124, 14)}${colleague(chance, 92, 112)}
${shade('M26 112H144L148 116H22Z')}${shape('#f3e9db', 'M28 76H142V112H28Z')}${each(14, (at) => shade(`M${34 + at * 8} 78h1v34h-1z`, 0.1))}${shape('#c4966a', 'M24 72H146V77H24Z')}${shape(dark, 'M112 56H132V68H112ZM120 68H124V72H120Z')}${shape('#cfe0e0', 'M114 58H130V66H114Z')}${bag(38, 72, '#fbf6ec')}${bag(58, 72, chance.pick(cloths))}`,
  team: (chance) =>
    `${room(chance)}${rail(chance, 18, 3, 32)}${shape(wood, 'M104 34H150V36H104ZM104 54H150V56H104Z')}${folded(chance, 108, 34, 3, 17)}${bag(130, 34, chance.pick(cloths))}${folded(chance, 127, 54, 2, 18)}<ellipse cx="80" cy="112" rx="50" ry="3" fill="#3b2414" opacity=".14"/>${colleague(chance, 52, 112)}${colleague(chance, 108, 112)}${colleague(chance, 80, 114)}`,
  // New arrivals on their plinths
  entrance: (chance) =>
    `${room(chance)}<circle cx="80" cy="46" r="34" fill="${chance.pick(cloths)}" opacity=".32"/>${shade('M18 108H142L148 113H16Z')}${shape('#f7efe3', 'M22 76H56V108H22ZM60 88H102V110H60ZM106 66H138V108H106Z')}${shade('M48 76H56V108H48ZM92 88H102V110H92ZM130 66H138V108H130Z', 0.08)}
${bag(31, 76, chance.pick(cloths))}${doll(chance, 81, 89)}${folded(chance, 111, 66, 4, 22)}${shape(chance.pick(cloths), 'M113 47.5q0-8 9-8t9 8zM109 47.5h26q0 2-3 2h-20q-3 0-3-2z')}`,
};

/** The scene for each place of a shop, by a word in the place's name. */
const places = {
  橱窗: 'window',
  灯光: 'window',
  入口: 'entrance',
  中岛: 'island',
  收银: 'till',
  配饰: 'shelves',
  试衣: 'fitting',
  挂杆: 'rail',
};

/** A picture whose name contains `-` and this word shows the place. */
export const sceneOf = (place: string): string => Object.entries(places).find(([word]) => place.includes(word))?.[1] ?? '';

/** A picture in place of a photo taken in a shop. The same name always gives the same picture. */
export function drawScene(seed: string): string {
  // A longer word that begins with a key matches too, and the order of the table decides between
  // several hits: a name with both -window and -rail shows the rail.
  const named = Object.keys(scenes).find((scene) => seed.includes(`-${scene}`));
  if (named) return scenes[named]!(random(`scene ${seed}`));
  // Consecutive names, as in a list, get different scenes.
  const place = [...seed].reduce((sum, letter) => sum + letter.charCodeAt(0), 0);
  // The index depends on the number and order of the entries. With eight of them, "a1" sums to 97
  // + 49 = 146, and 146 % 8 = 2 gives island, while "a2" gives fitting. Adding a scene would
  // reassign pictures whose names hold no scene word.
  const all = Object.values(scenes);
  return all[place % all.length]!(random(`scene ${seed}`));
}
