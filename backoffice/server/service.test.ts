/*
 * Checks the rules that calls and declarations have to meet. The first two tests pass values
 * straight to the key and value checks, with no page or server. The third sends calls from a page
 * in the phone fixture and reads back both the answers and the recorded faults. The last one
 * repeats names that are already declared and expects an error.
 */
import { expect, test } from '../../tools/testing';
import { tables } from './database';
import { faultsOfKeys, faultsOfValues, readKeys } from './keys';
import { service } from './service';

test('keys are held to the letter, also inside records, lists and JSON texts', () => {
  const keys = readKeys('pageIndex depot_id? v1{ filterFields{ vip_id } lines?{ sku } } ids[]? action=add?');
  // A filter is sent as a pair of `key` and `value`, but is declared and reported by its key's
  // name: a pair with `vipId` gives two faults, one for the unknown name and one for the missing
  // `vip_id`.
  const v1 = { filterFields: [{ key: 'vip_id', value: 7 }] };
  const cases: [sent: object, faults: string[]][] = [
    [{ pageIndex: 1, v1 }, []],
    [{ PAGE_INDEX: 1, v1 }, ['unknown key "PAGE_INDEX"', 'missing key "pageIndex"']],
    [
      { pageIndex: 1, v1: { filterFields: [{ key: 'vipId', value: 7 }] } },
      ['unknown key "v1.filterFields.vipId"', 'missing key "v1.filterFields.vip_id"'],
    ],
    [{ pageIndex: 1, v1: { ...v1, lines: '[{"sku":1},{"sku":2,"num":1}]' } }, ['unknown key "v1.lines.num"']],
    [{ pageIndex: 1, v1: 'x' }, ['"v1" is no record']],
    [{ pageIndex: 1, v1: { filterFields: [] } }, ['missing key "v1.filterFields.vip_id"']],
    [{ pageIndex: 1, v1: { filterFields: { vip_id: 7 } } }, ['"v1.filterFields" is no list']],
    [{ pageIndex: 1, v1, depot_id: ['1', '2'] }, ['"depot_id" is no plain value']],
    [{ pageIndex: 1, v1, ids: ['1', '2'], action: 'add' }, []],
    [{ pageIndex: 1, v1, ids: '1,2', action: 'remove' }, ['"ids" is no list', '"action" is not "add"']],
  ];
  for (const [sent, faults] of cases) expect(faultsOfKeys(sent, keys)).toEqual(faults);
  // The two faults are `a` and the `NaN` within `1,NaN`; the word inside the sentence in `remark`
  // passes.
  expect(faultsOfValues({ a: 'undefined', b: { ids: '1,NaN' }, remark: 'an undefined word' }, '')).toHaveLength(2);
});

test('a slip is found also where it is only a part of a value', () => {
  const isRefused = (value: string) => faultsOfValues(value, 'key').length > 0;
  const slips = [
    'undefined 00:00:00',
    'NaN-NaN-NaN',
    'Invalid Date',
    'dg@undefined',
    '通话时长NaN秒',
    'null',
    '7,null',
    'a/b/null',
  ];
  expect(slips.filter((value) => !isRefused(value))).toEqual([]);
  // A null inside a JSON text is a proper value, and words that merely begin with "null" are no
  // slip.
  expect(['{"id":null}', '[1,null]', 'null is no object', 'nullable'].filter(isRefused)).toEqual([]);
});

test('a call in another form, with a wrong key or a slip in it is refused, also where a test answers', async ({ phone }) => {
  const name = 'keloBrelService.service.menu.PeopleRoleQueryService';
  // The V2 name gets an answer here too, yet its call must fail, since no service is declared
  // under it.
  for (const one of [name, `${name}V2`]) phone.answer(one, () => []);
  const page = await phone.open('html/trial/hello');
  // The function runs in the page and can't see the test's variables, so the name is handed over
  // as an argument.
  const results = await page.evaluate(async (method) => {
    const { invoke, microservice } = core.VekApi;
    const calls = [
      await invoke(method, { user_id: '1' }),
      await microservice(method, { user_id: '1' }),
      await invoke(method, { user_id: '1', keyword: '' }),
      await invoke(method, { user_id: 'undefined' }),
      await invoke(`${method}V2`, { user_id: '1' }),
    ];
    return calls.map(({ success }) => success);
  }, name);
  expect(results).toEqual([true, false, false, false, false]);
  // `splice(0)` empties the list while reading it. The calls are awaited in turn, so the four
  // faults stand in the order of the four refused calls.
  expect(phone.backoffice.faults.splice(0)).toEqual([
    expect.stringMatching(/clerks\/services\/clerks\.ts.*takes invoke, not microservice/),
    expect.stringContaining('unknown key "keyword"'),
    expect.stringContaining('"user_id" holds the text "undefined"'),
    expect.stringContaining('No service is named'),
  ]);
});

test('a second table or service of a name is refused, and the first one is named', () => {
  expect(() => tables({ gold: () => [] })).toThrow(
    /"gold" is declared twice: in backoffice\/engagement\/tables\/rewards\.ts and in/,
  );
  // `service` claims the name before it stores anything, so the failed attempt leaves the first
  // "login" in place.
  expect(() => service('login', { form: 'invoke', keys: '' }, () => null)).toThrow(/backoffice\/shell\/services\/session\.ts/);
});
