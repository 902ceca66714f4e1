import { expect, test } from '../../../../tools/testing';

test('the head of a report stays in view, and the left column takes what the others leave', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  await page.evaluate(() => {
    const { $, Brel } = core;
    const row = (name: string, attributes = '') =>
      `<div class="common-list-item"><div class="common-list-item-col left-col">${name}</div><div class="common-list-item-col" ${attributes}>1</div></div>`;
    $(document.body).append(`<p style="height:100px"></p><div class="common-list-con"><div class="common-list fix-list">
      <div class="common-list-header">${row('导购', 'width="120"')}</div>${row('林静怡').repeat(60)}</div></div><p style="height:2000px"></p>`);
    Brel.doScrollFixTable($('.common-list-item').last());
  });
  const head = page.locator('.common-list-header');
  const widths = () =>
    page
      .locator('.common-list-item')
      .last()
      .locator('div')
      .evaluateAll((cells) => cells.map((cell) => (cell as HTMLElement).offsetWidth));
  expect(await widths()).toEqual([255, 120]);
  const top = () => head.evaluate((one) => Math.round(one.getBoundingClientRect().top));
  await page.evaluate(() => scrollTo(0, 1000));
  expect(await top()).toBe(0);
  await page.evaluate(() => scrollTo(0, 50));
  expect(await top()).toBeGreaterThan(0);
});

test('what is typed stays a number within its bounds', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  await page.evaluate(() => {
    const { $, Brel } = core;
    $<HTMLInputElement>('<input id="sum">')
      .appendTo(document.body)
      .on('keyup', function () {
        Brel.checkInputNumber(this.value, { el: this, min: '10', max: 99999, default: '12', decimal: 2 });
      });
  });
  const box = page.locator('#sum');
  const type = async (text: string) => {
    await box.fill('');
    await box.pressSequentially(text);
    const typed = await box.inputValue();
    await box.press('Tab');
    return [typed, await box.inputValue()];
  };
  expect(await type('0012a.3.4')).toEqual(['12.34', '12.34']);
  expect(await type('50')).toEqual(['50', '50']);
  expect(await type('5')).toEqual(['5', '12']);
  expect(await type('100000')).toEqual(['12', '12']);
  expect(await type('33.')).toEqual(['33.', '33.']);
  expect(await type('.5')).toEqual(['0.5', '12']);
  expect(await type('x')).toEqual(['', '']);
});
