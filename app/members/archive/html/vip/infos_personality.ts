/*
 * Shows a member's likings as rows and saves a row once its editor gives a new value. An editor
 * returns a value for the server and a text for the clerk, or undefined for no change. Loading,
 * showing and saving all work from one shared description of the facts. Because a save carries the
 * other fields too, it is built from the record handed to it, with the codes in place of the
 * names.
 */
import { definePage, VekApiUI } from 'core';
import { text } from 'kit';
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
import { vip_id } from '../../_member';
import { type Facts, loadRows, refresh, saveField } from '../../_rows';

const archives = 'miraBillsVipService.vip.archives';

/** Lets the clerk choose several entries of a dictionary. The row keeps their codes. */
const severalEditor =
  (property: string): Editor =>
  async (title, codes) => {
    const items = await loadDictionary(property);
    // An empty dictionary leaves nothing to choose from, so the editor ends as if cancelled.
    if (!items.length) return undefined;
    const data = items.map(({ value, shown }) => ({ value, valueText: shown }));
    // Empty codes are turned into an empty list explicitly, since splitting an empty text would
    // give a list with one empty code.
    const chosen = await VekApiUI.ask<string[]>({
      url: 'html/vip/multiple_checkbox',
      params: { data, checked: codes ? codes.split(',') : [], title },
    });
    // Anything but an array means that the clerk made no choice. An empty array passes and clears
    // the field.
    if (!Array.isArray(chosen)) return undefined;
    // The names follow the order of the dictionary, while the codes keep the order in which the
    // popup returns them.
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

/** The server stores codes for these fields, and sends the names only to be shown. */
const coded = ['vip_hobby', 'vip_likebrand', 'vip_desired', 'vip_pricefocus', 'vip_interact'];
/**
 * Finds the field to read from: vip_hobby is read from vip_hobby_code, while vip_taboopoint is
 * read under its own name.
 */
const sourceOf = (name: string) => (coded.includes(name) ? `${name}_code` : name);

const disposition: Facts = {
  service: `${archives}.QueryDispositionInfoService`,
  params: { v1: { vip_id } },
  names: fields.map(({ name }) => name),
  read: valueOf,
  failure: '获取VIP信息失败',
};

/** A member's character and likings. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    fieldRows('.fields', fields, page.modifyVipInfo);
    void page.getV3VipInfo();
  },

  getV3VipInfo: () => loadRows('.fields', disposition),

  async modifyVipInfo(name: string, wanted: FieldValue): Promise<unknown> {
    const saved = await saveField(disposition, {
      name,
      wanted,
      // The service saves all fields together.
      call(now) {
        // Without the field in the record no request is built.
        if (!(name in now)) return undefined;
        // A field whose source is missing from the record is left out, so it isn't sent as an
        // empty value.
        const sent = disposition.names.filter((one) => sourceOf(one) in now);
        const others = Object.fromEntries(sent.map((one) => [one, text(now, sourceOf(one))]));
        // The order matters: the new value comes last, or the old one from the record would
        // replace it.
        const v1 = { ...others, vip_id, [name]: wanted.value };
        return { service: `${archives}.UpdateVIPPartInfoService`, params: { v1 } };
      },
      failure: '修改会员信息失败',
      toastMilliseconds: 6000,
    });
    // Only the server knows how it lists the names of several chosen entries.
    if (saved) void refresh(disposition);
    return saved;
  },
});
