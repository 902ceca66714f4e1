// Here a user on site sends the position of a store or an office. The page holds `<div class="list upload-list loading"></div>`,
// and its style sheet imports `_upload.css`.
import { $, definePage, getLocation, type ServerRecord, Vek, VekApiUI } from 'core';
import { covered, list, oneAtATime, save, shortTime, text } from 'kit';
import { staticMap } from '../../attendance/shared/staticMap';
import { stateTag } from './_proposals';
import markup from './_upload.html';

$(document.body).prepend(markup);

interface UploadOptions {
  /** The parameter that names the store or the office. */
  site: ServerRecord;
  submit: string;
  /** The name of the parameter for the address, and further parameters that the server wants. */
  address: string;
  more?: ServerRecord;
  submitted: string;
}

const rounded = (degrees: unknown) => (Vek.isNumber(degrees) ? Vek.getFloatValue(degrees, 4) : undefined);

export function uploadPosition({ site, submit, address, more, submitted }: UploadOptions): void {
  let position: ServerRecord | undefined;

  const proposals = () =>
    list({
      service: submitted,
      query: site,
      empty: '暂无数据，点击重新获取',
      fields: (proposal) => ({
        place: text(proposal, 'departmentAdd', 'office_add'),
        state_tag: stateTag(proposal),
        create_date: shortTime(text(proposal, 'create_date')),
        sureDate: shortTime(text(proposal, 'sureDate')),
      }),
      loaded: ({ list: place }) =>
        $(place)
          .children('.nodata')
          .on('click', () => shown.reload()),
    });

  const page = definePage({
    doGetLocation: oneAtATime(async () => {
      const place = await covered(getLocation(null, () => {}));
      const [loc_x, loc_y] = [rounded(place?.lon), rounded(place?.lat)];
      if (!place || loc_x === undefined || loc_y === undefined) return void VekApiUI.showToast('定位失败');
      position = { loc_x, loc_y, [address]: place.address };
      $('.p_cur').text(`位置:${place.address}`);
      $('.p_1').text(`经度:${loc_x}`);
      $('.p_2').text(`纬度:${loc_y}`);
      $('.site-map').html(staticMap(loc_x, loc_y));
      $('[tap="doUploadAddress"]').prop('disabled', false);
    }),

    async doUploadAddress() {
      if (!position) return;
      const params = { ...site, ...position, ...more };
      if (await save({ service: submit, params, done: '提交成功', failed: '提交失败' })) shown.reload();
    },
  });

  VekApiUI.initLayout();
  void page.doGetLocation();
  const shown = proposals();
}
