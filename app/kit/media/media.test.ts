/*
 * Exercises the photo and video field and the grid on real pages of a simulated phone. A test
 * first sets the server's answers by request name, then opens a page, acts on it as a user would,
 * and finally compares the screen with the requests that the phone has recorded. An answer has to
 * be in place before the tap that causes its request. Uploads are answered or refused per test, so
 * failures come at a known point.
 */
import { Refusal } from '../../../backoffice';
import { addPhoto, expect, reply, tapAgain, test } from '../../../tools/testing';

test('each file goes up once and keeps its place; one that fails is marked and holds the save back', async ({ phone }) => {
  let uploads = 0;
  // The first upload is refused, and later ones answer their folder and running number. A path
  // such as "14/2" thus tells both which folder was asked for and which attempt stored the file.
  phone.answer('UploadFile', ({ text }) =>
    ++uploads === 1 ? Promise.reject(new Refusal('文件太大')) : `${text('type')}/${uploads}`,
  );
  phone.answer('trial.SaveProblem', () => undefined);
  const problem = { title: '灯不亮', kind: '1', imgs: 'gone.jpg,kept.jpg' };
  const page = await phone.open('html/trial/form', {
    title: '问题',
    params: { problem, footer_file: 'html/templates/foot_commit_btn' },
  });
  const commit = (await phone.page('base')).locator('#footer .btn');
  await addPhoto(phone, page);
  await addPhoto(phone, page, '视频 1', '录视频');
  // The field holds four files here, two from the record and two new ones, so the tile for adding
  // is hidden at the limit. Removing gone.jpg leaves three and brings the tile back.
  await expect(page.locator('.photo-add')).toBeHidden();
  // A double tap takes away one photo, and not the next one too.
  await page.getByLabel('删除').first().dblclick();
  await expect(page.locator('.photo-add')).toHaveText('3/4');

  await commit.click();
  await expect(phone.top.getByText('1个文件上传失败：文件太大')).toBeVisible();
  await expect(page.locator('#media .photo').nth(1)).toHaveClass(/failed/);
  expect(phone.requests('trial.SaveProblem')).toEqual([]);

  await page.locator('.photo.failed').tap();
  // The tile gets this attribute back only once its upload has succeeded, so the next save begins
  // with the photo stored.
  await expect(page.locator('#media .photo').nth(1)).toHaveAttribute('tap', 'openMedia');
  await commit.click({ delay: 300 });
  await expect.poll(() => phone.requests('trial.SaveProblem').length).toBe(1);
  expect(JSON.parse(phone.requests('trial.SaveProblem')[0].attach)).toEqual([
    { path: 'kept.jpg', isVideo: false },
    { path: '0/3', isVideo: false },
    { path: '14/2', isVideo: true },
  ]);
  // Refused photo, video, and photo again make three. The second save sends nothing anew, because
  // stored files are skipped.
  expect(uploads).toBe(3);
});

test('a grid counts what it hides, shows posters, and opens the viewer on the photos alone', async ({ phone }) => {
  const pictures = phone.backoffice.db.styleColors.slice(0, 2).map(({ picture }) => picture);
  const page = await phone.open('html/trial/form', { params: { problem: { imgs: pictures.join(), videos: 'a.mp4,b.mp4' } } });
  await expect(page.locator('#media img').first()).toHaveAttribute('src', /UploadFiles/);
  const grid = page.locator('#saved');
  // Two photos and two videos make four files, so "+1" means that three are visible.
  await expect(grid.locator('.more-hint')).toHaveText('+1');
  // Posters load lazily, so they need the grid on the screen before their width can be more than
  // 0.
  await grid.scrollIntoViewIfNeeded();
  await expect
    .poll(() =>
      grid
        .locator('.video img')
        .first()
        .evaluate((poster: HTMLImageElement) => poster.naturalWidth),
    )
    .toBeGreaterThan(0);
  await grid.locator('.photo').nth(1).click();
  const viewer = await phone.page('html/UI/photo_browser');
  await expect(viewer.locator('.swiper-slide')).toHaveCount(2);
  await expect(viewer.locator('.swiper-slide-active img').first()).toHaveAttribute('src', new RegExp(`${pictures[1]}$`));
});

test('a second tap while the files go up asks no second question', async ({ phone }) => {
  phone.answer('UploadFile', () => Promise.reject(new Refusal('文件太大')));
  const page = await phone.open('html/trial/kit');
  const field = await page.evaluateHandle(() => kit.mediaField(core.$('#text').attr('id', 'media'), { takes: 'all' }));
  await addPhoto(phone, page);
  // Both calls start in the same turn. The first sets its flag before it waits for anything, so
  // the second answers undefined at once. The first answers an empty list, as its only photo was
  // refused and the user goes on without it.
  const answers = field.evaluate(({ upload }) => Promise.all([upload(() => '继续？'), upload(() => '继续？')]));
  await reply(phone, '继续？');
  expect(await answers).toEqual([[], undefined]);
});

test('a locked form neither takes nor loses a photo', async ({ phone }) => {
  const page = await phone.open('html/trial/form', { params: { problem: { imgs: 'a.jpg' }, isReadOnly: true } });
  // Waiting for the photo proves that the form is drawn; the checks for hidden controls would also
  // pass on an empty page.
  await expect(page.locator('#media .photo')).toBeVisible();
  for (const control of ['.photo-add', '.photo-del']) await expect(page.locator(control)).toBeHidden();
});

test('who saves while the phone still prepares her photo saves it too, and nothing when it can not be had', async ({ phone }) => {
  phone.answer('trial.SaveProblem', () => undefined);
  const page = await phone.open('html/trial/form', {
    title: '问题',
    params: { problem: { title: '灯不亮', kind: '1' }, footer_file: 'html/templates/foot_commit_btn' },
  });
  const commit = (await phone.page('base')).locator('#footer .btn');
  /** Begins to add a photo. The phone delivers the photo when the returned function is called, or fails if that gets an error. */
  async function begin() {
    const end = await page.evaluateHandle(() => {
      const { pick } = device.media;
      let end!: (error?: string) => void;
      const ended = new Promise<string | undefined>((resolve) => (end = resolve));
      device.media.pick = async (wanted) => {
        // The replacement serves a single call, so the next attempt starts from the real function
        // again.
        device.media.pick = pick;
        const error = await ended;
        return error ? { ok: false, cancelled: false, error } : pick(wanted);
      };
      return end;
    });
    await page.locator('.photo-add').click();
    await phone.top.getByRole('button', { name: '相 册' }).click();
    return (error?: string) => end.evaluate((tell, reason) => tell(reason), error);
  }

  /** Saves. When the overlay lies over the page, it has heard the tap and waits for the photo. */
  async function saveMeanwhile() {
    await tapAgain(commit);
    await expect(page.locator('[data-type="zy_toast_loading"]')).toBeVisible();
  }

  const failing = await begin();
  await saveMeanwhile();
  await failing('存储空间不足');
  await phone.expectToast('存储空间不足');

  const working = await begin();
  await saveMeanwhile();
  await working();
  for (const name of ['照片 2', '完成']) await phone.top.getByRole('button', { name, exact: true }).click();
  // A single request after two attempts also proves that the failed one saved nothing.
  await expect.poll(() => phone.requests('trial.SaveProblem')).toHaveLength(1);
  expect(JSON.parse(phone.requests('trial.SaveProblem')[0].attach)).toHaveLength(1);
});
