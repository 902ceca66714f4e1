/*
 * Puts foreign HTML and plain texts into real pages and checks what the browser makes of them:
 * which elements and styles are left, what a tap does, and where pictures and videos point. Text
 * reaches the page as a parameter or through `kit.richText`; templates, the `html` tag and dialogs
 * are tried with one forged text.
 */
import { expect, test } from '../../../tools/testing';

test("nothing in the server's text acts as the app or covers it", async ({ phone }) => {
  const text = `<form action="https://elsewhere.example"><input type="password"><button>登录</button></form>
    <style>body { display: none }</style>
    <p id="text" name="x" class="row" tap="open" style="position: fixed; inset: 0; color: red; background: url(//elsewhere.example)">正文</p>
    <a href="javascript:void 0">脚本</a> <a href="../hello.html">别页</a>`;
  const page = await phone.open('html/trial/kit', { params: { text } });
  // The `background` shorthand is split into single properties. Those that could load or place a
  // picture go, but `background-color: initial` may stay, as a colour is allowed.
  await expect(page.locator('.rich p')).toHaveAttribute('style', /^color: red;( background-color: initial;)?$/);
  expect(await page.locator('.rich').innerHTML()).not.toMatch(/<form|<input|<button|<style|id=|name=|class=|tap=|javascript/);
  // The link's path is relative, so the tap is stopped and opens nothing; otherwise the page would
  // be replaced and "正文" would be gone.
  await page.getByText('别页').click();
  await expect(page.getByText('正文')).toBeVisible();
});

test('pictures open the viewer in full size, links a window, and videos have posters', async ({ phone }) => {
  const page = await phone.open('html/trial/kit');
  const origin = new URL(page.url()).origin;
  const { picture } = phone.backoffice.db.styleColors[0];
  const source = `<p>100% 羊绒 <a href="${origin}/shop/more">更多</a></p><img src="${origin}/UploadFiles/${picture.replace('Original', '48x60')}">
    <video src="${origin}/UploadFiles/Attachment/2026/a b.mp4"></video><video src="https://films.example/a.mp4"></video>`;
  // Turns the first "%25" back into a bare "%", so the text holds "100%%20…". Decoding must leave
  // the stray sign and still decode the sequences after it.
  const encoded = encodeURIComponent(source).replace('%25', '%');
  await page.evaluate((given) => void core.$('#text').html(kit.richText(given, 'uri')), encoded);
  await expect(page.locator('.rich p')).toHaveText('100% 羊绒 更多');
  // The app's own video is named by its path below the attachments, the foreign one by its whole
  // address.
  const poster = (key: string) => `${origin}/mobile/getVideoThumbnail?url=${key}`;
  await expect(page.locator('video').first()).toHaveAttribute('poster', poster('2026%2Fa%20b.mp4'));
  await expect(page.locator('video').last()).toHaveAttribute('poster', poster('https%3A%2F%2Ffilms.example%2Fa.mp4'));

  await page.locator('.rich img').click();
  const viewer = await phone.page('html/UI/photo_browser');
  await expect(viewer.locator('.swiper-slide img').first()).toHaveAttribute('src', `${origin}/UploadFiles/${picture}`);
  await phone.back();
  await page.getByText('更多').click();
  await expect.poll(async () => (await phone.windows()).at(-1)).toMatch(/^test_\d+$/);
});

test('a text stays a text in the tag, in a template and in a question', async ({ phone }) => {
  const page = await phone.open('html/trial/kit');
  const forged = '"><a class="surebtn" tap="open">取消</a>';
  const shown = await page.evaluate((value) => {
    const { $, createRows, getTemplateHtml, html } = core;
    const box = $('<div>')
      .append(html`<p title="${value}">${[value, html`<b>${value}</b>`]}${null}${false}</p>`)
      .append(getTemplateHtml('<p>${cb:x}</p>', {}, () => value))
      .append(createRows('<p>${cb:x}</p>', [{}], () => ({ x: value })));
    return {
      elements: box
        .find('*')
        .toArray()
        .map(({ localName }) => localName),
      text: box.text(),
    };
  }, forged);
  // The text shows four times: in the array, in `<b>`, and in each of the two templates. The title
  // adds no text, null and false write nothing, and no `a` element arises.
  expect(shown).toEqual({ elements: ['p', 'b', 'p', 'p'], text: forged.repeat(4) });

  await page.evaluate((value) => void core.VekApiUI.confirm({ html: value as never }), forged);
  await expect(page.locator('.vek-comfirm-msg')).toHaveText(forged);
  await page.locator('.cancelbtn').click();

  // Anybody may have written markup that comes to the window's dialog as a parameter.
  const host = await phone.open('html/UI/transparent_pop', { params: { msg_op: { html: forged }, eventName: 'asked' } });
  await expect(host.locator('.surebtn')).toHaveText(['确定']);
});

test("an editor's paths lead to the file server, its styles hold, and a broken picture goes", async ({ phone }) => {
  const page = await phone.open('html/trial/kit');
  const { picture } = phone.backoffice.db.styleColors[0];
  const source = `<p style="font-size:18px color:red;width:900px">字<img src="UploadFiles/${picture}" width="20"><img src="/gone.png"></p>`;
  await page.evaluate(async (given) => {
    // The server's address must be stored before `richText` runs, as paths are completed from the
    // stored value without waiting.
    await core.getFileServerURL();
    core.$('#text').html([kit.richText(given)]);
  }, source);
  // The missing ";" after 18px is added, so the colour holds; the width goes, as only a picture
  // keeps one.
  await expect(page.locator('.rich p')).toHaveAttribute('style', 'font-size: 18px; color: red;');
  await expect(page.locator('.rich img')).toHaveCount(1);
  await expect(page.locator('.rich img')).toHaveAttribute('src', /^http.*\/UploadFiles\//);
  await expect(page.locator('.rich img')).toHaveCSS('width', '20px');
});
