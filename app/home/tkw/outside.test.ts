/*
 * Tests the menus that lead to outside systems, with both the settings and the outside server
 * faked. The first two tests expect a message and no new window when a setting is missing or a
 * sign-on is not confirmed. The last one follows each menu to its address and checks what it tells
 * about the person.
 */
import { createDecipheriv } from 'node:crypto';
import { readFileSync } from 'node:fs';
import { expect, test } from '../../../tools/testing';

const parameters = 'miraBillsService.archives.QuerySysParameterService';
const { pkActivityKey } = JSON.parse(readFileSync('app/res/editions.json', 'utf8')).tkw;

test.describe('menus of outside systems', () => {
  test('say which setting is missing', async ({ phone }) => {
    phone.answer(parameters, () => '');
    const page = await phone.open('html/menu/groups', { edition: 'tkw' });
    await page.getByText('云店').click();
    await expect(phone.top.getByText('尚未配置云店登录地址或地址格式不对，请检查系统参数1156')).toBeVisible();
    expect(await phone.windows()).not.toContain('hcyd_retail_app');
  });

  test('stay closed when the system does not say that it has signed the person on', async ({ phone }) => {
    // The answer holds an address and a token but no `code`. Finding the wanted data must not be
    // enough to open a window.
    await phone.top
      .context()
      .route('http://outside.example/**', (route) =>
        route.fulfill({ json: { results: 'http://outside.example/shop', datas: { access_token: 'T' } } }),
      );
    phone.answer(parameters, () => 'http://outside.example');
    const page = await phone.open('html/menu/groups', { edition: 'tkw' });
    for (const [menu, refusal] of [
      ['云店', '获取云店登录地址失败'],
      ['金币兑换', '获取金币商城登录token失败'],
    ]) {
      await page.getByText(menu).click();
      await expect(phone.top.getByText(refusal)).toBeVisible();
    }
    expect((await phone.windows()).at(-1)).toBe('test');
  });

  test('sign the person on', async ({ phone }) => {
    // Collects each faked request, sign-on calls included, so `open` has to wait for an address
    // that matches a final page.
    const opened: string[] = [];
    await phone.top.context().route('http://outside.example/**', (route) => {
      const url = new URL(route.request().url());
      opened.push(url.href);
      if (url.pathname === '/retail')
        return route.fulfill({ json: { code: 0, results: 'http://outside.example/shop?ticket=1' } });
      if (url.pathname === '/mobile/index.php') return route.fulfill({ json: { code: 200, datas: { access_token: 'T' } } });
      return route.fulfill({ contentType: 'text/html', body: 'there' });
    });
    // Setting 1156 gets a path of its own, so the route above can tell the two sign-ons apart:
    // `/retail` answers with code 0, `/mobile/index.php` with 200.
    phone.answer(parameters, ({ text }) =>
      text('param_code') === '1156' ? 'http://outside.example/retail' : 'http://outside.example',
    );
    const page = await phone.open('html/menu/groups', { edition: 'tkw' });
    const open = async (menu: string) => {
      await page.getByText(menu).click();
      await expect.poll(() => opened.at(-1)).toMatch(/shop|dist|params|storeNo/);
      // Taking the address off the list keeps the next poll from passing on this menu's address.
      const address = new URL(opened.pop()!);
      await phone.back();
      return address;
    };

    expect((await open('云店')).search).toBe('?ticket=1');
    const mall = (await open('金币兑换')).searchParams;
    expect(mall.get('name')).toBe('林静怡');
    expect(mall.get('sign')).toMatch(/^[0-9a-f]{32}$/);
    expect((await open('差评管理')).search).toBe('?storeNo=HZ01');

    const code = (await open('PK活动')).searchParams.get('params')!;
    // ECB takes no initialization vector, hence null. The key from the edition's settings must be
    // 32 bytes long, or this call throws.
    const cipher = createDecipheriv('aes-256-ecb', pkActivityKey, null);
    const person = JSON.parse(Buffer.concat([cipher.update(code, 'base64'), cipher.final()]).toString());
    expect(person).toMatchObject({ userName: '林静怡', storeId: 'HZ01', companyId: 'GS01' });
  });
});
