import { VekApi } from 'core';
import { number, request } from 'kit';

/** The codes of the log's entries. */
const [read, share] = [2, 3];

/** Failures of the log aren't shown, because the user doesn't wait for it. */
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
