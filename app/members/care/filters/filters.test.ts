/*
 * Opens the clothes filter through a page that asks it, as the program does, and checks both the
 * options drawn and the answer the opener receives.
 */
import '../../../core/ui/fixture';
import { expect, test } from '../../../../tools/testing';

test('a panel shows the groups that its opener gives, and answers what is chosen', async ({ phone }) => {
  const content = [
    {
      code: 'classCode',
      name: '品类',
      multi: '1',
      items: [
        { NAME: '大衣', VALUE: '1' },
        { NAME: '衬衫', VALUE: '2' },
      ],
    },
    { code: 'old', name: '旧', items: [{ name: '小写', value: '1' }] },
  ];
  const opener = await phone.open('html/trial/hello');
  await opener.evaluate((groups) => {
    const params = { content: groups, filters: { other: '9', classCode: '2' } };
    Object.assign(window, { asked: core.VekApiUI.ask({ url: 'html/vip/clothes_filter', name: 'filter', params }) });
  }, content);
  const panel = await phone.page('html/vip/clothes_filter');
  // `readGroup` drops the entry because it has neither NAME nor VALUE, so only the choice for all
  // is left.
  await expect(panel.getByLabel('旧').locator('.vek-op')).toHaveText(['全部']);
  await panel.getByText('大衣').click();
  await panel.getByText('确定').click();
  // The opener's '2' stays chosen and the tap adds '1'; `other`, which belongs to no group, comes
  // back unchanged.
  expect(await opener.evaluate(() => (window as any).asked)).toEqual({ other: '9', classCode: '1,2', old: '' });
});
