/*
 * Builds the inner SVG of a 96 by 96 portrait from an id, a sex and an age. The id seeds the
 * generator, whose draws choose colours, hairstyle, glasses and mouth, while sex and age steer how
 * the draws are used. The picture is one string of shapes painted back to front.
 */
import { random } from '../../server/random';

const skins = ['#f6d7c0', '#f1c9ab', '#e8b995', '#fae0cd'];
const hairs = ['#2b2320', '#3a2a22', '#1f1d22', '#57392a', '#6d6a6c'];
const clothes = ['#4f6d8f', '#a9472f', '#2f5145', '#c2a878', '#8d7aa8', '#d98c8c', '#3f4550', '#e0b85a', '#6aa5a9'];
const grounds = ['#dfe8ee', '#f1e3d8', '#e3ebdd', '#ece2ee', '#f5ead0', '#d8e6e4'];

/** A portrait, which is always the same for the same id. `sex` "1" is a man. */
export function drawPerson(id: string, sex: string, age: number): string {
  const chance = random(`portrait ${id}`);
  const skin = chance.pick(skins);
  // Up to 58 the age test fails first and no chance is drawn for grey. Above 58 a chance of 0.6
  // decides for grey, and otherwise the usual colours apply.
  const hair = age > 58 && chance.chance(0.6) ? '#b9b6b4' : chance.pick(hairs);
  const cloth = chance.pick(clothes);
  const man = sex === '1';
  const style = chance.between(0, 2);

  // Hair that hangs behind the head must come before the neck and face in the returned string, or
  // it would cover them.
  const behind = man
    ? ''
    : [
        `<path d="M25 44Q24 16 48 16Q72 16 71 44L74 72Q48 82 22 72Z" fill="${hair}"/>`,
        `<path d="M27 44Q26 17 48 17Q70 17 69 44L68 58Q48 66 28 58Z" fill="${hair}"/>`,
        `<circle cx="48" cy="15" r="9" fill="${hair}"/>`,
      ][style]!;
  // The style indexes both lists, so each needs one entry for every value from 0 to 2.
  const front = man
    ? [
        'M30 40Q28 18 48 18Q68 18 66 40Q62 30 56 29Q44 31 35 30Q31 34 30 40Z',
        'M30 42Q26 16 50 17Q70 18 66 42Q65 33 60 30Q50 34 33 31Z',
        'M31 38Q30 21 48 20Q66 21 65 38Q60 29 48 28Q36 29 31 38Z',
      ][style]!
    : [
        'M29 44Q28 18 48 18Q68 18 67 44Q62 36 58 28Q46 38 33 36Z',
        'M29 42Q28 18 48 18Q68 18 67 42Q64 36 60 35H36Q32 36 29 42Z',
        'M29 42Q28 18 48 18Q68 18 67 42Q62 30 48 26Q34 30 29 42Z',
      ][style]!;
  const glasses = chance.chance(0.22)
    ? '<g fill="none" stroke="#3a3a40" stroke-width="1.2"><circle cx="40" cy="44" r="5"/><circle cx="56" cy="44" r="5"/><path d="M45 44H51"/></g>'
    : '';

  return `<path fill="${chance.pick(grounds)}" d="M0 0H96V96H0Z"/>${behind}
<path d="M10 96Q12 74 38 70H58Q84 74 86 96Z" fill="${cloth}"/><path d="M40 60H56V70Q48 80 40 70Z" fill="${skin}"/><path d="M40 63Q48 70 56 63V66Q48 73 40 66Z" opacity=".1"/>
<ellipse cx="48" cy="44" rx="18" ry="21" fill="${skin}"/><path d="${front}" fill="${hair}"/>
<g fill="#2d2522"><circle cx="40" cy="44" r="1.7"/><circle cx="56" cy="44" r="1.7"/></g>${glasses}
<path d="M36 39Q40 37 43 39M53 39Q56 37 60 39M43 54Q48 ${chance.between(57, 60)} 53 54" fill="none" stroke="#7a4a3c" stroke-width="1.3" stroke-linecap="round"/>
<g fill="#e8907e" opacity=".25"><circle cx="36" cy="50" r="3.5"/><circle cx="60" cy="50" r="3.5"/></g>`;
}
