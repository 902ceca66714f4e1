/*
 * Lets the person fill in the optional parts of a new member's form: introducer, job, region and
 * photo. The first three go straight into the form's rows, while a photo is only kept in `photo`
 * until `uploadPhoto` sends it.
 */
import { $, definePage, doImageClip, getPhoto, VekApi, VekApiUI, VekUploader } from 'core';
import { read, rowsOf } from '../_facts';
import { choose, fill, rowOf } from '../_form';

/**
 * A `file` without a `path` is still to be uploaded; both empty means that no photo was taken.
 */
let photo = { file: '', path: '' };

/** What a new member may tell of herself besides. */
export const more = definePage({
  async chooseIntroducer() {
    const dialog = { textTitle: '推荐人', textHolder: '姓名、手机号或卡号', textDefault: rowOf('vip_code_introduce').attr('key') };
    const key = String((await VekApiUI.showInputDialog(dialog))?.value ?? '').trim();
    if (!key) return;
    // Kept on the row so that the dialog offers the same text next time.
    rowOf('vip_code_introduce').attr('key', key);
    VekApiUI.loader.show();
    // The person may type any of the three, so the one text is sent as name, card and mobile.
    const v1 = { department_id: VekApi.getLoginUser().DEPARTID, vip_name: key, card_id: key, vip_mobile: key };
    const members = rowsOf(await VekApi.invokeV3Java('miraBillsVipService.vip.archives.QueryVipInforService', { v1 }));
    // The card's id is what gets chosen, so members without one are left out.
    const found = members.filter((member) => read(member, 'card_id')).map((member) => {
      const mobile = read(member, 'vip_mobile');
      return { card_id: read(member, 'card_id'), name: read(member, 'vip_name') + (mobile && `（${mobile}）`) };
    });
    if (found.length) await choose('vip_code_introduce', '推荐人', found, ['card_id', 'name']);
    else void VekApiUI.showToast(`暂无此推荐人【${key}】信息`, 1000);
  },

  async chooseJob() {
    const v1 = { dict_group_id: '1015', property_table: 'D0210', property_field: 'JOB' };
    VekApiUI.loader.show();
    const jobs = rowsOf(await VekApi.invokeV3Java('miraBillsService.archives.QueryDictService', { v1 }));
    if (jobs.length) await choose('vip_job', '职业', jobs, ['dict_code', 'dict_name']);
    else void VekApiUI.showToast('获取职业列表失败', 1000);
  },

  async chooseRegion(_: unknown, row: HTMLElement) {
    const region = await $(row).showAddressSelect({ title: '请选择地区' });
    if (!region) return;
    fill('vip_town', region.city);
    fill('vip_district', region.district);
    fill('vip_province', region.province, region.address);
  },

  async takePhoto(_: unknown, row: HTMLElement) {
    const taken = await getPhoto({ quality: 100 });
    const file = taken && (await doImageClip(taken.path));
    // Without a taken and clipped picture the former photo stays.
    if (!file) return;
    photo = { file, path: '' };
    $(row).find('.row-pic').removeClass('dn').children('img').attr('src', device.files.address(file));
  },

  /** The stored path, or undefined when the photo can't be uploaded, which is shown. */
  async uploadPhoto(): Promise<string | undefined> {
    // Gives '' when there is no photo, and the known path when it is already stored, so saving
    // again doesn't upload twice. After a failure `path` stays empty and the next call tries
    // again.
    if (!photo.file || photo.path) return photo.path;
    const [stored] = await VekUploader.uploadVip(photo.file, (isStored, msg) => isStored || VekApiUI.showToast(msg || '上传头像失败'));
    photo.path = stored?.imgUrl ?? '';
    return photo.path || undefined;
  },
});
