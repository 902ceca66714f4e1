import { $, definePage, doImageClip, getPhoto, VekApi, VekApiUI } from 'core';
import { form, rowsOf, text } from 'kit';
import { doUpload } from '../../_photo';
import { askArchives, asDepartment } from './_store';

/** The levels of an address. Each level lists the areas within the one chosen above it. */
const levels = [
  { name: 'vip_province', label: '省份/地区', method: 'BBZV' },
  { name: 'vip_town', label: '城市', method: 'BBZW' },
  { name: 'vip_district', label: '区/县', method: 'BBZX' },
];

let photo = '';
let introducerKey = '';

/** The fields that a new member may fill in or leave empty. */
export const more = definePage({
  async chooseIntroducer() {
    const answer = await VekApiUI.showInputDialog({
      textTitle: '推荐人',
      textHolder: '姓名、手机号或卡号',
      textDefault: introducerKey,
    });
    const key = String(answer?.value ?? '').trim();
    if (!key) return;
    introducerKey = key;
    VekApiUI.loader.show();
    const result = await askArchives('QueryVipInforService', { ...asDepartment(), vip_name: key, card_id: key, vip_mobile: key });
    const found = rowsOf(result)
      .filter((member) => text(member, 'card_id'))
      .map((member) => {
        const mobile = text(member, 'vip_mobile');
        return { card_id: text(member, 'card_id'), name: text(member, 'vip_name') + (mobile && `（${mobile}）`) };
      });
    if (found.length) await form.choose('vip_code_introduce', '推荐人', found, ['card_id', 'name']);
    else void VekApiUI.showToast((result.unanswered && result.msg) || `暂无此推荐人【${key}】信息`, 1000);
  },

  async chooseJob() {
    const v1 = { dict_group_id: '1015', property_table: 'D0210', property_field: 'JOB' };
    VekApiUI.loader.show();
    const jobs = rowsOf(await VekApi.invokeV3Java('miraBillsService.archives.QueryDictService', { v1 })).filter((job) =>
      text(job, 'dict_code'),
    );
    if (jobs.length) await form.choose('vip_job', '职业', jobs, ['dict_code', 'dict_name']);
    else void VekApiUI.showToast('获取职业列表失败', 1000);
  },

  async chooseArea(_: unknown, row: HTMLElement) {
    const at = levels.findIndex((level) => form.field(level.name).parent().is(row));
    const [{ name, label, method }, above] = [levels[at]!, levels[at - 1]];
    if (above && !form.value(above.name)) return void VekApiUI.showToast(`请选择${above.label}`);
    VekApiUI.loader.show();
    const { status, msg, obj } = await VekApi.invokeOld(method, above ? { parent_id: form.value(above.name) } : {});
    if (Number(status) < 0 && msg) return void VekApiUI.showToast(msg);
    const former = form.value(name);
    await form.choose(name, label, rowsOf(obj), ['S0400_ID', 'AREA_NAME']);
    if (form.value(name) !== former) for (const below of levels.slice(at + 1)) form.fill(below.name, '');
  },

  /** The server stores the names of areas, not their codes. */
  getAreas: () => Object.fromEntries(levels.map(({ name }) => [name, form.shown(name)])),

  async onAddPhotoBtn(_: unknown, row: HTMLElement) {
    const taken = await getPhoto({ quality: 100 });
    const file = taken && (await doImageClip(taken.path));
    if (!file) return;
    photo = file;
    $(row).find('img').attr('src', device.files.address(file));
  },

  /** Uploads the photo and answers its path on the server: empty without a photo, undefined after a failure, which is shown. */
  uploadPhoto: async (): Promise<string | undefined> => photo && doUpload(photo),
});
