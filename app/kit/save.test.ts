import { Refusal } from '../../backoffice';
import { expect, test } from '../../tools/testing';

const body = (text: string) => () => new Response(text);
const refuse = () => Promise.reject(new Refusal('单据已审核'));

test('only a real answer is a success, in every call form', async ({ phone }) => {
  const page = await phone.open('html/trial/kit');
  const saves = (service: string) => page.evaluate(async (name) => Boolean(await kit.save({ service: name })), service);
  for (const service of ['trial.Save', 'miraTrialService.Save', 'mira-service-trial/save', 'BTRY']) {
    for (const reply of ['', 'null', 'false', '{}', '<html>']) {
      phone.answer(service, body(reply));
      expect(await saves(service), `${service} answers "${reply}"`).toBe(false);
    }
    phone.answer(service, refuse);
    expect(await saves(service), service).toBe(false);
    await expect(phone.top.getByText('单据已审核')).toBeVisible();
    phone.answer(service, () => undefined);
    expect(await saves(service), service).toBe(true);
  }
  await expect(page.getByRole('status')).toBeHidden();
});

test('a second tap sends nothing while the first is on its way, and a no sends nothing at all', async ({ phone }) => {
  phone.answer('trial.Save', () => undefined);
  const page = await phone.open('html/trial/kit');
  await page.evaluate(() => Promise.all([1, 2].map((tap) => kit.save({ service: 'trial.Save', params: { tap } }))));
  const asked = page.evaluate(() => kit.save({ service: 'trial.Save', confirm: '确定删除？' }));
  await (await phone.page('html/UI/transparent_pop')).getByText('取消').click();
  expect(await asked).toBeUndefined();
  expect(phone.requests('trial.Save')).toEqual([{ tap: '1' }]);
});

for (const [address, service] of [
  ['html/vip/choose_sms_add', 'keloBrelService.vipMaintain.SaveVipMaintainTemplateService'],
  ['html/main/tmpl_sms_add', 'MiraBrelService.Message.SaveMessageTemplateService'],
]) {
  test(`${address} keeps what was typed after an empty reply`, async ({ phone }) => {
    phone.answer(service, body(''));
    const page = await phone.open(address, { title: '模版', params: { footer_file: 'html/templates/foot_commit_btn' } });
    await page.locator('#title').fill('新品');
    await page.locator('#content').fill('到店了');
    await (await phone.page('base')).locator('#footer .btn').click();
    await expect(phone.top.getByText(/失败/)).toBeVisible();
    await expect(page.locator('#content')).toHaveValue('到店了');
  });
}
