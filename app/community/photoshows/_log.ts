import { VekApi } from 'core';
import { number, request } from 'kit';

/** Kinds of the server's log. */
const [read, share] = [2, 3];

/** What comes of it isn't shown: people don't wait for a log. */
const log = (type: number) => async (photoshowId: string) => {
  const { USERNAME: operator } = VekApi.getLoginUser();
  const content_type = number(device.page.params, 'content_type');
  await request('com.kelo.app.service.photoshow.SavePhotoShowLogService', {
    source: '1',
    photoshowId,
    type,
    content_type,
    operator,
  });
};

export const addPhotoShowReadLog = log(read);
export const addPhotoShowShareLog = log(share);
