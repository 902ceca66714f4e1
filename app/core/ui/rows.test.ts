/*
 * Renders templates in a page of the app and compares the markup with what is expected. The first
 * test goes through the forms a field can take and the values it can hold, the second through the
 * three callbacks. The result is turned into a string inside the page, as an object of a class
 * wouldn't come back from there as such.
 */
import { expect, test } from '../../../tools/testing';

test('a template shows what a record holds, whatever it is called, and never as markup', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  const render = (template: string, records: unknown) =>
    page.evaluate(([text, rows]) => String(core.getTemplateHtml(text as string, rows as any)), [template, records]);

  const record = {
    user_name: 'A',
    vipName: 'B',
    Zero: 0,
    zero: '0',
    none: null,
    text: 'null',
    no: false,
    html: '<i>&"\'',
    list: { a: 1 },
    tricky: '${user_name}',
  };
  // Without a callback `${cb:html}` reads the field like `${html}`. Null, the text "null", an
  // object, a missing field and an empty name all give nothing, but 0 and false are shown. The
  // value of `tricky` stays as it is, because only the template is split into fields, not the
  // values.
  const cases: Record<string, string> = {
    '${user_name}|${USER_NAME}': 'A|A',
    '${vip_name}': 'B',
    '${Zero}${zero}': '00',
    '[${none}${text}${missing}${list}${}]': '[]',
    '${no}': 'false',
    '${html}|${cb:html}': '&lt;i&gt;&amp;&quot;&#39;|&lt;i&gt;&amp;&quot;&#39;',
    '${tricky}': '${user_name}',
    '${lang:CHI_MA}[${lang:NO_SUCH_TERM}]': '尺码[]',
  };
  for (const [template, markup] of Object.entries(cases)) expect(await render(template, record), template).toBe(markup);
  // An entry that is no record still makes a row and counts in the index. A value that is neither
  // a list nor a record makes no rows at all.
  expect(await render('${index:},', [record, 'no record', record])).toBe('0,1,2,');
  expect(await render('x', 'no list')).toBe('');
});

test('a page may answer fields itself, leave rows out and change the template on the way', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  const markup = await page.evaluate(() => {
    const records = [{ n: 1 }, { n: 2, isHidden: true }, { n: 3, tmpl: '(${n})' }, { n: 4 }];
    const seen: string[] = [];
    const html = core.getTemplateHtml(
      '${cb:sum};',
      records,
      ({ n }, [whole, name], index, count) => core.html`<b>${whole} ${name} ${n} ${index}/${count}</b>`,
      ({ isHidden, tmpl }) => (isHidden ? 0 : tmpl && { tmpl }),
      (row) => seen.push(row),
    );
    return [String(html), seen.length];
  });
  // Record 2 is left out because `becall` returns 0, yet the count stays 4. Record 3 brings the
  // template `(${n})`, which record 4 keeps. So `afcall` runs three times, and the `<b>` stays
  // unescaped because it was made with `core.html`.
  expect(markup).toEqual(['<b>cb:sum sum 1 0/4</b>;(3)(4)', 3]);
});
