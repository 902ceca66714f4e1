/*
 * Fills an address form from the page parameters and saves what the clerk typed, together with the
 * ids the page was given. The region is kept apart from the input fields: the address picker
 * replaces it as a whole, and saving splits it into its three parts. Saving names the event on
 * which the address list and the page of lines reload.
 */
import { $, definePage, VekApiUI } from 'core';
import { text } from 'kit';
import { regionOf, regionText, saveAndLeave } from '../../checkout/_assignment';

const { address = {}, address_id, sub_id, vip_id } = device.page.params;
const typed = (field: string) => String($(`#${field}`).val()).trim();
/** Province, city and district. */
let region = regionOf(address);

/** Adds an address that goods can be sent to, or changes one. */
const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('#get_name').val(text(address, 'c_name', 'get_name'));
    $('#get_tel').val(text(address, 'c_tel', 'get_tel'));
    $('#get_adder').val(text(address, 'c_address', 'get_adder'));
    $('#c_addr').text(regionText(region));
  },

  async onSelectAddress() {
    const [province, city, district] = region;
    const chosen = await $('#c_addr').showAddressSelect({ province, city, district });
    if (!chosen) return;
    // A district that merely repeats its city is kept as empty, so city X with district X becomes
    // [province, X, ''].
    region = [chosen.province, chosen.city, chosen.district === chosen.city ? '' : chosen.district];
    $('#c_addr').text(regionText(region));
  },

  async onSave() {
    const [c_province, c_city, c_region] = region;
    const fields = {
      c_name: typed('get_name'),
      c_tel: typed('get_tel'),
      c_province,
      c_city,
      c_region,
      c_address: typed('get_adder'),
    };
    const focus = (field: string) => () => $(`#${field}`).trigger('focus');
    // The order counts: the first empty value decides the message, and its third entry runs after
    // the toast. A missing province opens the picker instead of focusing a field.
    const checks: [value: string, message: string, mend: () => unknown][] = [
      [fields.c_name, '收货人不能为空', focus('get_name')],
      [fields.c_tel, '电话不能为空', focus('get_tel')],
      [c_province, '请选择地址', page.onSelectAddress],
      [fields.c_address, '街道不能为空', focus('get_adder')],
    ];
    const gap = checks.find(([value]) => !value);
    if (gap) return void VekApiUI.showToast(gap[1], 1000).then(gap[2]);
    // Ids that are missing, empty or 0 are left out of the request.
    const given = Object.fromEntries(Object.entries({ address_id, sub_id, vip_id }).filter(([, id]) => id));
    // Only a change of an existing address is marked repeatable, since an addition sent twice
    // could leave two addresses.
    const what = { done: '保存成功', failed: '保存地址失败', repeatable: Boolean(address_id) };
    await saveAndLeave('BC1F', { ...fields, ...given }, what, 'onRefreshAssignAddress');
  },
});
