import { definePage, VekApi } from 'core';
import { text } from 'kit';
import { uploadPosition } from '../../_upload';

const { USERID: UserId, DEPARTID } = VekApi.getLoginUser();

/** Here a user sends the position of a store: the one that the page was opened for, or the user's own. */
export const page = definePage({
  ready: () =>
    uploadPosition({
      site: { departmentId: text(device.page.params, 'uploadDepotId') || DEPARTID },
      submit: 'keloBrelService.service.SubmitDepotAddressService',
      address: 'departmentAdd',
      more: { UserId },
      submitted: 'keloBrelService.service.QueryDepotAddressSubmitedService',
    }),
});
