/*
 * Follows messages and addresses from the page that asks to the answer it gets: text messages,
 * codes by phone, templates and regions. Where an opener expects an answer, its call stays pending
 * while the test works the pages that open, and is awaited afterwards. Template lists lie inside a
 * window named base, whose own button confirms, so the tests hold that window and the page in it
 * apart.
 */
import { expect, tapAgain, tapBar, test, typeIn } from '../../tools/testing';

test('a text message goes to all numbers', async ({ phone }) => {
  const opener = await phone.open('html/trial/openers');
  await opener.evaluate(() => core.VekApiUI.toSendSms('13800001111,13800002222'));
  const page = await phone.page('html/UI/phone_sms');
  await page.getByText('本机发送').click();
  // With no text typed, the page asks for one instead of going on to send.
  await expect(phone.top.getByText('请输入短信内容')).toBeVisible();
  // The blank and the closing comma must not make a fourth, empty number; the receivers shown
  // below are three.
  await page.getByLabel('联系人').fill('13800001111,13800002222, 13800003333,');
  await page.getByLabel('内容').fill('新品到店');
  await tapAgain(page.getByText('本机发送'));
  await expect(phone.top.getByText('收件人：13800001111、13800002222、13800003333')).toBeVisible();
  await phone.top.getByText('已发送').click();
  await expect(phone.top.getByText('发送短信成功')).toBeVisible();
});

test('only who holds the phone of a number gets through, and asks for the next code after a while', async ({ phone }) => {
  const opener = await phone.open('html/trial/openers');
  const mobile = '13800001111';
  const answer = opener.evaluate((number) => {
    // The opener takes the part of the sender: it hears the event named in doSendCode and reports
    // back with OnsendCodeDone.
    core.VekApiUI.addEventCallback('sendCode', () => core.VekApiUI.sendEvent('OnsendCodeDone'));
    return core.VekApiUI.ask({ url: 'html/UI/sms_validation', params: { mobile: number, send: '1', doSendCode: 'sendCode' } });
  }, mobile);
  const page = await phone.page('html/UI/sms_validation');
  // Any wait from 110 to 129 seconds passes, as some ticks may already have gone by.
  await expect(page.getByText(/等待\(1[12]\d\)/)).toBeDisabled();
  await typeIn(page.getByPlaceholder('输入验证码'), '0000');
  await expect(phone.top.getByText('验证码不正确', { exact: true })).toBeVisible();
  // As when the phone wakes up: the time that has passed counts, not the ticks of the countdown.
  await page.evaluate(
    () =>
      (Date.now = (
        (now) => () =>
          now() + 121_000
      )(Date.now)),
  );
  await page.getByText('获取验证码').click();
  await expect(page.getByText(/等待/)).toBeVisible();
  // One code was made when the page opened, because send is 1, and one by the button.
  expect(phone.requests('miraBillsSmsService.sms.CreateChkCode')).toHaveLength(2);
  // The map holds one code for a number, so this is the one in force after the second request.
  await page.getByPlaceholder('输入验证码').fill(phone.backoffice.db.smsCodes.get(mobile)!);
  await page.getByText('确定').click();
  expect(await answer).toBe(true);
});

test('a code that could not be made can be asked for again at once, and a refusal without words has its own', async ({
  phone,
}) => {
  for (const service of ['CreateChkCode', 'ValidateSmsChkCode']) {
    // Both services refuse with an empty msg, so the page has to fall back on words of its own.
    phone.answer(`miraBillsSmsService.sms.${service}`, () => Response.json({ success: false, msg: '' }));
  }
  const page = await phone.open('html/UI/sms_validation', {
    params: { mobile_number: '13800001111', send: '1', doSendCode: 'sendIt' },
  });
  await expect(phone.top.getByText('生成短信验证码失败')).toBeVisible();
  // A code that was not made must not start the wait, or the button would be disabled.
  await expect(page.getByText('获取验证码')).toBeEnabled();
  await page.getByPlaceholder('输入验证码').fill('0000');
  await page.getByText('确定').click();
  await expect(phone.top.getByText('验证短信验证码失败')).toBeVisible();
});

test('a clerk chooses one of his texts, and adds another', async ({ phone }) => {
  const opener = await phone.open('html/trial/openers');
  const answer = opener.evaluate(() => core.Brel.chooseSmsTemplate());
  const list = await phone.page('html/main/tmpl_sms');
  const shell = await phone.page('base');
  await shell.getByText('确定').click();
  await expect(phone.top.getByText('请选择短信模板')).toBeVisible();
  await list.getByText('生日祝福').click();

  await shell.locator('.rig-btn').click();
  const form = await phone.page('html/main/tmpl_sms_add');
  // The form lies in a second window of the same name; the list's window is passed along to tell
  // the two apart.
  const save = (await phone.page('base', [shell])).getByText('确定');
  // A title of blanks counts as empty.
  await form.getByLabel('标题').fill(' ');
  await save.click();
  await expect(phone.top.getByText('消息类型不能为空！')).toBeVisible();
  await form.getByLabel('标题').fill('试穿');
  await form.getByLabel('内容').fill('您留的尺码到了');
  await tapAgain(save);
  // A click needs exactly one match, so it would fail if the text had been saved twice.
  await list.getByText('试穿', { exact: true }).click();
  await expect(list.locator('.checked')).toHaveCount(1);
  await expect(list.locator('.row-note').last()).toHaveText('06');
  await shell.getByText('确定').click();
  // The title typed in the form comes back as msg_type, while title stays empty.
  expect(await answer).toEqual({ msg_type: '试穿', content: '您留的尺码到了', title: '' });
});

test('a WeChat message is answered to its sender, or sent to a known member once', async ({ phone }) => {
  const opener = await phone.open('html/trial/openers', { edition: 'tkw' });
  const member = phone.backoffice.db.members.find(({ openId }) => openId)!;
  const open = (openid?: string) => opener.evaluate((id) => core.Brel.chooseWxMsgTemplate(undefined, id), openid);
  // Picks a template and gives back the confirm button unpressed, so that each part of the test
  // can press it in its own way.
  const choose = async () => {
    const list = await phone.page('html/main/tmpl_wxmsg');
    await list.getByText('生日祝福').click();
    return (await phone.page('base')).getByText('确定');
  };
  const answer = open();
  await (await choose()).click();
  const message = (await answer)!;
  expect(message).toMatchObject({ template_id: 'TM00015', url: '', miniprogram: '' });
  // The data travels as JSON text, so it is parsed before its fields are compared.
  expect(JSON.parse(message.data)).toMatchObject({
    first: { value: '生日祝福' },
    keyword2: { value: expect.stringMatching(/^\d{4}-\d\d-\d\d \d\d:\d\d:\d\d$/) },
  });

  const sent = open(member.openId);
  const sure = await choose();
  // On a slow network the second tap falls while the first message is still under way, and must
  // not send another.
  await phone.network('slow');
  await sure.click();
  await tapAgain(sure);
  await expect(phone.top.getByText('发送成功')).toBeVisible();
  expect(await sent).toBeUndefined();
  expect(phone.requests('MiraBrelService.PlatformService').filter(({ action }) => action === 'sendTemplateMessage')).toHaveLength(
    1,
  );
});

test('an address is a region from the wheels or the place where the phone is, each name once', async ({ phone }) => {
  const opener = await phone.open('html/trial/openers', { title: '会员档案' });
  // Some openers have always listened to this one name. Each gets only the answer that is meant for it.
  const answer = opener.evaluate(() => {
    const { window: own, frame } = device.page;
    core.VekApiUI.openWindow('base', 'addressSelect', {
      title: '选择地址',
      content: 'html/address/select',
      rightBtnText: '确定',
      street: '1',
    });
    return core.VekApiUI.oneEvent('onAddressSelected', undefined, own, frame);
  });
  const page = await phone.page('html/address/select');
  const regions = await phone.page('html/UI/region_pop');
  // The name stands for the province and for the city, so the first match is taken.
  await regions.getByText('上海市').first().click();
  await regions.getByText('静安区').click();
  await regions.getByText('确定').click();
  await expect(page.locator('#region')).toHaveText('上海市静安区');
  await phone.top.evaluate(() => window.phone!.simulated.position({ longitude: 121.4806, latitude: 31.2363 }));
  await page.getByText('使用当前位置').click();
  // The place that was found replaces the region from the wheels. Province and city remain two
  // fields of the answer, yet the text has their common name once.
  await expect(page.locator('#region')).toHaveText('上海市黄浦区');
  await page.getByLabel('街道').fill('南京东路 1 号');
  await tapBar(phone, '确定');
  expect(await answer).toMatchObject({
    province: '上海市',
    city: '上海市',
    district: '黄浦区',
    addressShort: '上海市黄浦区',
    street: '南京东路 1 号',
  });
});

test('an address of which nothing was chosen is empty, and goes to the page that is named', async ({ phone }) => {
  const opener = await phone.open('html/trial/openers', { title: '会员档案' });
  const answer = opener.evaluate(
    () =>
      new Promise((resolve) => {
        // Both arguments are kept: the address, and the target with the names given as wName and
        // fName.
        core.VekApiUI.addEventCallback('onAddressSelected', (address, target) => resolve([address, target]));
        const params = {
          title: '选择地址',
          content: 'html/address/select',
          rightBtnText: '确定',
          street: '1',
          wName: 'archive',
          fName: 'data',
        };
        core.VekApiUI.openWindow('base', 'addressSelect', params);
      }),
  );
  // Cancelling the wheels leaves the address page open with nothing chosen, and it can still be
  // confirmed.
  await (await phone.page('html/UI/region_pop')).getByText('取消').click();
  await tapBar(phone, '确定');
  expect(await answer).toEqual([{}, { wName: 'archive', fName: 'data' }]);
});
