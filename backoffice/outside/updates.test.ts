/*
 * Checks over real HTTP that the update server resumes a broken download by `Range` and
 * `If-Range`. A patch must be offered first, because its generated path is read from the
 * `getpatch` answer.
 */
import { expect, test } from '@playwright/test';
import { serve } from '../../tools/serve';
import { createBackoffice } from '..';

test('a download that broke off gets its rest, unless the archive has changed', async () => {
  const backoffice = createBackoffice();
  const site = await serve(backoffice);
  backoffice.offerPatch({ 'start.html': '新' });
  const { data } = await (await fetch(`${site.origin}/update/ajax.php?act=getpatch&id=base`)).json();
  const load = async (headers = {}) => {
    const answer = await fetch(`${site.origin}/update/${data.patch}`, { headers });
    return { status: answer.status, mark: answer.headers.get('ETag')!, bytes: Buffer.from(await answer.arrayBuffer()) };
  };
  const whole = await load();
  // The first ten bytes, 0 to 9, are left out of the answer.
  expect(await load({ Range: 'bytes=10-', 'If-Range': whole.mark })).toMatchObject({
    status: 206,
    bytes: whole.bytes.subarray(10),
  });
  // With a foreign mark the range is ignored: status 200 and all bytes again.
  expect(await load({ Range: 'bytes=10-', 'If-Range': '"other"' })).toEqual(whole);
  await site.close();
});
