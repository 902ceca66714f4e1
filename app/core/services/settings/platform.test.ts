/*
 * Runs one edition against the back office's own data: messages to members, a text message, live
 * stock and the list of members. A page opened without that edition then shows that these services
 * depend on it.
 */
import '../../ui/fixture';
import { expect, test } from '../../../../tools/testing';

test('one edition reaches members and live stock through its platform', async ({ phone }) => {
  const { db } = phone.backoffice;
  const page = await phone.open('html/trial/hello', { edition: 'tkw' });
  const [first, second] = db.members.filter(({ openId }) => openId).map(({ openId }) => openId);
  // The stock check below expects more than zero, so the article must have free stock in the row
  // whose id is "101" followed by its own.
  const sku = db.skus.find(
    ({ id, versionId }) => versionId === '0' && (db.stock.find((row) => row.id === `101${id}`)?.free ?? 0) > 0,
  )!;
  const seen = await page.evaluate(
    async ([open_id, style_id]) => {
      const texts: string[] = [];
      // Toasts are collected instead of shown, so that their order can be compared.
      device.dialogs.toast = ({ text }) => void texts.push(text);
      const { wx, sms, style, vip } = core.Brel;
      const [{ template_id }] = await wx!.getAllPrivateTemplate();
      const sent = await wx!.sendTemplateMessage({ open_id: open_id!, template_id, data: '{}' });
      await sms!.sendSms('none', '您好');
      const stock = await style.getPlatformStock!({ department_user_id: 'HZ01', style_id });
      const members = await vip.getVipList!();
      return { texts, sent: sent.data.length, stock, hasMembers: members.success };
    },
    [[first, 'nobody', second].join(), sku.styleId],
  );
  // There is one toast for each of the three recipients, then their sum, and last the refusal of
  // the text message.
  expect(seen.texts).toEqual(['发送成功', '发送失败', '发送成功', '2位发送成功，1位发送失败', '手机号不存在']);
  expect(seen).toMatchObject({ sent: 2, hasMembers: true });
  expect(seen.stock![sku.id].ava_nums).toBeGreaterThan(0);
  await expect
    .poll(() => db.requestLogs.map(({ entry }) => entry))
    .toMatchObject([{ service_sub_code: 'getQarnStock', state: '1' }]);

  const plain = await phone.open('html/trial/hello');
  expect(await plain.evaluate(() => [core.Brel.wx, core.Brel.style.getPlatformStock])).toEqual([undefined, undefined]);
});
