/*
 * Reads and updates the part of a member's record that describes tastes and habits. Three tables
 * map each name used in the calls to a property of the member, and the query and the update both
 * walk these tables, so one new row there is enough to return a field and to accept it for change.
 * The update writes straight into the object that `memberOf` gives.
 */
import { service } from '../../../server/service';
import { memberOf } from '../../detail/member';
import { namesOf } from '../record';

const archives = 'miraBillsVipService.vip.archives';

const lists = {
  vip_hobby: ['hobbyCodes', 'LIKE'],
  vip_likebrand: ['likedBrandCodes', 'LIKEBRAND'],
  vip_desired: ['needCodes', 'DESIRED'],
} as const;
const choices = { vip_pricefocus: ['priceFocusCode', 'PRICEFOCUS'], vip_interact: ['interactCode', 'INTERACT'] } as const;
const texts = {
  vip_likestar: 'likedStar',
  vip_favoritetopic: 'topics',
  vip_taboopoint: 'taboos',
  vip_worklife_people: 'workLife',
  vip_buypreference: 'buyingHabits',
} as const;

service(`${archives}.QueryDispositionInfoService`, { form: 'invokeV3Java', keys: 'v1{ vip_id }' }, (ask) => {
  const member = memberOf(ask);
  // Brings lists and single choices into one shape. A choice becomes a list of one code, or of an
  // empty text if it isn't set, so `codes.join()` gives "3,5" for two hobbies and the plain code
  // for a choice.
  const coded: [name: string, list: string, codes: string[]][] = [
    ...Object.entries(lists).map(([name, [field, list]]) => [name, list, member[field] ?? []] as [string, string, string[]]),
    ...Object.entries(choices).map(([name, [field, list]]) => [name, list, [member[field] ?? '']] as [string, string, string[]]),
  ];
  return [
    {
      vip_id: member.id,
      ...Object.fromEntries(
        coded.flatMap(([name, list, codes]) => [
          [name, namesOf(ask.db, list, codes)],
          [`${name}_code`, codes.join()],
        ]),
      ),
      ...Object.fromEntries(Object.entries(texts).map(([name, field]) => [name, member[field] ?? ''])),
    },
  ];
});

/** Fields that the call leaves out stay as they are. */
const keys = [lists, choices, texts].flatMap((fields) => Object.keys(fields).map((name) => `${name}?`)).join(' ');

service(`${archives}.UpdateVIPPartInfoService`, { form: 'invokeV3Java', keys: `v1{ vip_id ${keys} }` }, (ask) => {
  const member = memberOf(ask);
  // Tests for the key, not for its value, so a field sent empty is still written.
  const isSent = ([name]: [string, unknown]) => name in ask.params;
  for (const [name, [field]] of Object.entries(lists).filter(isSent)) member[field] = ask.list(name);
  for (const [name, [field]] of Object.entries(choices).filter(isSent)) member[field] = ask.text(name);
  for (const [name, field] of Object.entries(texts).filter(isSent)) member[field] = ask.text(name);
});
