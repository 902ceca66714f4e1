import { expect, test } from '../../../../tools/testing';

test('options follow the rules of their group', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  /** Taps options by their index. Returns for each tap what the callback was told and which options are chosen afterwards. */
  const tap = (rules: object, options: number[]) =>
    page.evaluate(
      ([attributes, order]) => {
        const group = core
          .$('<div class="vek-ops">')
          .attr(attributes as JQuery.PlainObject)
          .html('<i class="vek-op"><b></b></i>'.repeat(3));
        return (order as number[]).map((at) => {
          let told = '';
          core.onVekOpClick(
            group.find('b').eq(at),
            (isChosen, _, hasChanged) => (told = `${Number(isChosen)}${Number(hasChanged)}`),
          );
          return `${told} ${group
            .children()
            .toArray()
            .map((one) => Number(one.classList.contains('checked')))
            .join('')}`;
        });
      },
      [rules, options] as const,
    );
  expect(await tap({}, [0, 0, 2])).toEqual(['11 100', '10 100', '11 001']);
  expect(await tap({ empty: '1' }, [1, 1])).toEqual(['11 010', '01 000']);
  expect(await tap({ multi: '1' }, [0, 1, 0, 1])).toEqual(['11 100', '11 110', '01 010', '10 010']);
  expect(await tap({ multi: '1', empty: '1' }, [0, 0])).toEqual(['11 100', '01 000']);
  expect(await tap({ edit_able: '0' }, [0])).toEqual([' 000']);
});

test('markup alone makes options, quantities, folding sections and clear icons work', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  await page.evaluate(() => {
    core.$(document.body).append(`
      <div class="vek-ops"><div class="vek-op" tap="onVekOpClick">金卡</div></div>
      <div class="stepper"><i tap="less">-</i><input class="ipt" value="1"><i tap="more" repeat>+</i></div>
      <div class="slide_par"><i class="slide-ico" tap="onSlideIcoClick" repeat>更多</i><div class="vek-slide-con">内容</div></div>
      <div class="input-con"><div class="input-con-main"><div class="ipt-panel"><input class="ipt" id="search"></div><i class="delete-ico show">x</i></div></div>`);
  });
  await page.getByText('金卡').click();
  await expect(page.getByText('金卡')).toHaveClass(/checked/);
  await page.getByText('+', { exact: true }).click();
  await page.getByText('+', { exact: true }).click();
  await page.getByText('-', { exact: true }).click();
  await expect(page.locator('.stepper .ipt')).toHaveValue('2');
  await page.getByText('更多').click();
  await expect(page.getByText('内容')).toBeVisible();
  await page.getByText('更多').click();
  await expect(page.getByText('内容')).toBeHidden();
  await page.locator('#search').fill('林');
  await page.getByText('x', { exact: true }).click();
  await expect(page.locator('#search')).toHaveValue('');
});

test('small checks of texts', async ({ phone }) => {
  const page = await phone.open('html/trial/hello', { params: { a: 'given', b: 0, c: 'null', d: 'given' } });
  expect(
    await page.evaluate(() => {
      core.queryParameter!.a = 'asked';
      return ['a', 'b', 'c', 'd', ''].map(core.getParameter);
    }),
  ).toEqual(['asked', '', '', 'given', '']);
  const texts = {
    isValidMobile: ['13800138000', '013800138000', '12800138000', ''],
    isValidContact: ['0571-88886666', '19900000000', '88886666'],
    isValidIdentity: ['11010519491231002X', '11010519491231002x', '110105194912310021', '110105491231002', '010105491231002', ''],
    htmlDecode: ['&lt;b&gt &amp;amp; &quot;&#39;&nbsp;', '&amp;lt;', ''],
  } as const;
  expect(
    await page.evaluate(
      (all) =>
        Object.fromEntries(Object.entries(all).map(([name, list]) => [name, list.map((text) => (core as any)[name](text))])),
      texts,
    ),
  ).toEqual({
    isValidMobile: [true, true, false, false],
    isValidContact: [true, true, false],
    isValidIdentity: [true, false, false, true, false, false],
    htmlDecode: ['<b> &amp; "\' ', '<', ''],
  });
});
