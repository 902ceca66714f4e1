/*
 * Lets the user edit a delivery address row by row and hands the finished address back to the
 * window that asked for it. The form holds the typed parts, while province, city and district live
 * apart from it in `region`, which onSelectAddress replaces as a whole. doSave joins both, refuses
 * an address with an empty part, and otherwise answers and closes the window.
 */
import { $, definePage, isValidMobile, VekApiUI } from 'core';
import { form, text } from 'kit';

const { params } = device.page;
const places = ['cnee_province', 'cnee_city', 'cnee_area'];

/** The names of the regions, exactly as they were picked: adding "省" to "广西壮族自治区" would spoil the parcel's address. */
let region = Object.fromEntries(places.map((name) => [name, text(params, name)]));

/** The address to which a prize is sent. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    form.fillFrom(params);
    page.showRegion();
  },

  showRegion: () => void $('.region output').text(Object.values(region).join('')),

  async onClerkRowClick(_record: unknown, row: HTMLElement) {
    const name = row.getAttribute('val')!;
    const isTel = name === 'cnee_tel';
    // The dialog opens again after a malformed phone number, with the refused entry as its
    // default, until the number is valid or the user leaves with anything but button 1.
    for (let textDefault = form.value(name); ;) {
      const answer = await VekApiUI.showInputDialog({
        textTitle: $(row).find('.form-label').text(),
        textDefault,
        textSize: 16,
        inputType: isTel ? 'number' : 'text',
      });
      if (answer?.index !== 1) return;
      const entry = String(answer.value ?? '').trim();
      if (!isTel || isValidMobile(entry)) return form.fill(name, entry);
      textDefault = entry;
      await VekApiUI.showToast('手机号码格式不对', 1000);
    }
  },

  async onSelectAddress() {
    const [province, city, district] = Object.values(region);
    const choice = await $('.region').showAddressSelect({ province, city, district });
    if (!choice) return;
    region = { cnee_province: choice.province, cnee_city: choice.city, cnee_area: choice.district };
    page.showRegion();
  },

  doSave() {
    // The region is spread last, so the picked names win over form fields of the same name.
    const address = { ...form.values(), ...region };
    if (Object.values(address).some((part) => !part)) return void VekApiUI.showToast('必填项不能为空');
    VekApiUI.answer(address);
    device.windows.close();
  },
});
