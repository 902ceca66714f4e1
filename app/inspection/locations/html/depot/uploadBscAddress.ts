import { definePage } from 'core';
import { text } from 'kit';
import { uploadPosition } from '../../_upload';

/** Here a user sends the position of an office. */
export const page = definePage({
  ready: () =>
    uploadPosition({
      site: { office_id: text(device.page.params, 'office_id') },
      submit: 'keloBrelService.service.office.SubmitOfficeAddressService',
      address: 'office_add',
      submitted: 'keloBrelService.service.office.QueryOfficeAddressSubmitedService',
    }),
});
