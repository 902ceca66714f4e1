import '../../ui/fixture';
import { expect, test } from '../../../../tools/testing';

test('files are uploaded in turn, each as its own kind, and one that the server lost is no success', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  let count = 0;
  phone.answer('UploadFile', ({ files, text }) => (++count === 2 ? '' : `${text('type')}/${files[0]!.name}`));
  const result = await page.evaluate(async () => {
    const paths = ['fs://a.jpg', 'fs://b.jpg', 'fs://c.d/film.MP4'];
    for (const path of paths) await device.files.write(path, new Blob(['x']));
    const told: unknown[] = [];
    const progress: string[] = [];
    core.VekApiUI.loader.updateMsg = (text) => void progress.push(String(text));
    const photos = [paths[0]!, { url: paths[1], uptype: 14 }, { URL: paths[2], note: 1, uptype: '14' }, paths[0]!];
    const first = core.VekUploader.uploadVip(photos, (isStored, item) =>
      told.push([isStored, item.fileUrl ?? item.imgUrl ?? item]),
    );
    const refused: unknown[] = [];
    await core.VekUploader.upload([], '0', (...answer) => refused.push(answer));
    await core.VekUploader.upload('fs://a.jpg', 5, (...answer) => refused.push(answer));
    return { stored: await first, told, refused, left: photos.length, progress };
  });
  expect(result.told).toEqual([
    [true, '12/a.jpg'],
    [false, '上传图片失败'],
    [true, '14/film.MP4'],
    [true, '12/a.jpg'],
  ]);
  expect(result.stored).toMatchObject([
    { source: 'fs://a.jpg', extension: '.jpg', imgUrl: '12/a.jpg' },
    { note: 1, extension: '.MP4', fileUrl: '14/film.MP4' },
    {},
  ]);
  expect(result.refused).toEqual([
    [false, '请先选择上传图片'],
    [false, '上传文件类型错误'],
  ]);
  expect(result.left).toBe(0);
  expect(result.progress).toContain('正在上传...100%');
});

test('two uploads at once each get their own files back, which the server then shows in every size', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  const { sources, answers } = await page.evaluate(async () => {
    const { VekApi, VekUploader } = core;
    for (const path of ['fs://a.jpg', 'fs://b.jpg']) await device.files.write(path, new Blob([path]));
    const stored = await Promise.all([
      VekUploader.uploadStyle(['fs://a.jpg', 'fs://a.jpg']),
      VekUploader.uploadUser('fs://b.jpg'),
    ]);
    await core.getFileServerURL();
    const sizes = [VekApi.getSmallImageUrl, VekApi.getImageUrl, VekApi.getBiggerImageUrl, VekApi.getImage];
    const read = ([{ imgUrl }]: (typeof stored)[0], kind: string) =>
      sizes.map(async (size) => (await fetch(size(imgUrl, kind))).text());
    return {
      sources: stored.map((items) => items.map(({ source }) => source)),
      answers: await Promise.all([...read(stored[0], 'style'), ...read(stored[1], 'user')]),
    };
  });
  expect(sources).toEqual([['fs://a.jpg', 'fs://a.jpg'], ['fs://b.jpg']]);
  expect(answers).toEqual([...Array(4).fill('fs://a.jpg'), ...Array(4).fill('fs://b.jpg')]);
});
