import { definePage, type ServerRecord, VekApiUI } from 'core';
import { form, keepOpen, recordOf, request, text } from 'kit';
import {
  dictionaryEditor,
  type Editor,
  type Field,
  type FieldValue,
  fieldRows,
  loadDictionary,
  textEditor,
} from '../../../shared/fieldRows';
import { valueOf } from '../../_fields';
import { mayReplace, vip_id, writeField } from '../../_member';
import { loadRows } from '../../_rows';

const archives = 'miraBillsVipService.vip.archives';
const disposition = { service: `${archives}.QueryDispositionInfoService`, params: { v1: { vip_id } } };

/** Asks for any number of a dictionary's entries; the row keeps their codes. */
const severalEditor =
  (property: string): Editor =>
  async (title, codes) => {
    const items = await loadDictionary(property);
    if (!items.length) return undefined;
    const data = items.map(({ value, shown }) => ({ value, valueText: shown }));
    const chosen = await VekApiUI.ask<string[]>({
      url: 'html/vip/multiple_checkbox',
      params: { data, checked: codes ? codes.split(',') : [], title },
    });
    if (!Array.isArray(chosen)) return undefined;
    const names = items.filter(({ value }) => chosen.includes(value)).map(({ shown }) => shown);
    return { value: chosen.join(), shown: names.join() };
  };

const fields: Field[] = [
  { name: 'vip_hobby', label: '兴趣爱好', editor: severalEditor('LIKE') },
  { name: 'vip_likebrand', label: '喜欢品牌', editor: severalEditor('LIKEBRAND') },
  { name: 'vip_likestar', label: '喜欢明星', editor: textEditor() },
  { name: 'vip_desired', label: '客户需求', editor: severalEditor('DESIRED') },
  { name: 'vip_pricefocus', label: '价格敏感', editor: dictionaryEditor('PRICEFOCUS') },
  { name: 'vip_interact', label: '互动程度', editor: dictionaryEditor('INTERACT') },
  { name: 'vip_favoritetopic', label: '喜欢话题', editor: textEditor() },
  { name: 'vip_taboopoint', label: '忌讳事项', editor: textEditor() },
  { name: 'vip_worklife_people', label: '接触人群', editor: textEditor() },
  { name: 'vip_buypreference', label: '购买偏好', editor: textEditor() },
];

/** The server keeps codes for these, and their names only to be shown. */
const coded = ['vip_hobby', 'vip_likebrand', 'vip_desired', 'vip_pricefocus', 'vip_interact'];
const sourceOf = (name: string) => (coded.includes(name) ? `${name}_code` : name);

/** What the server has. Each save carries all fields, so what was saved goes in here at once. */
let kept: ServerRecord | undefined;
/** Number of the last reading: an earlier one's answer comes too late. */
let latest = 0;

/** A member's character and likings. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    fieldRows('.fields', fields, page.modifyVipInfo);
    void page.getV3VipInfo();
  },

  getV3VipInfo: () => loadRows('.fields', disposition.service, disposition.params, '获取VIP信息失败', page.setVipInfos),

  /** Shows what the server has by now. False when it doesn't answer: what is known stays. */
  async refresh(): Promise<boolean> {
    const own = ++latest;
    const { success, data } = await request(disposition.service, disposition.params);
    if (success && own === latest) page.setVipInfos(recordOf(data));
    return success;
  },

  setVipInfos(found?: ServerRecord) {
    kept = found;
    if (!found) return;
    for (const { name } of fields) {
      const { value, shown } = valueOf(found, name);
      form.fill(name, value, shown);
    }
  },

  async modifyVipInfo(name: string, { value, shown }: FieldValue): Promise<unknown> {
    // A colleague may have changed other fields since they were read, and they go out with this one.
    const known = form.value(name);
    VekApiUI.loader.show();
    if (!(await keepOpen(page.refresh)) || !kept) return void VekApiUI.showToast('获取VIP信息失败');
    if (!(name in kept)) return void VekApiUI.showToast(`不存在属性${name}`);
    if (!(await mayReplace(known, valueOf(kept, name), value))) return undefined;
    const sent = fields.filter((field) => sourceOf(field.name) in kept!);
    const others = Object.fromEntries(sent.map((field) => [field.name, text(kept, sourceOf(field.name))]));
    const saved = await writeField({
      service: `${archives}.UpdateVIPPartInfoService`,
      params: { v1: { ...others, vip_id, [name]: value } },
      value,
      kept: { ...disposition, read: (now) => ({ value: text(now, sourceOf(name)), shown: '' }) },
      failure: '修改会员信息失败',
      time: 6000,
    });
    if (!saved) return undefined;
    kept = { ...kept, [name]: shown, [sourceOf(name)]: value };
    void page.refresh();
    return saved;
  },
});
