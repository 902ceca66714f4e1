import { $, isValidContact, type ServerRecord, VekApiUI } from 'core';
import { text } from 'kit';
import { isPresale } from '../_mode';
import { areaName, areaNames, chooseArea, isAreaNeeded, levels, setAreas } from './_areas';

// The form that says who gets the goods, where and how.

/** An address that was typed in several lines becomes one. */
const typed = (field: string) =>
  String($(`#${field}`).val())
    .replaceAll('\n', '')
    .trim();
/** The value of a group's marked option; empty when none is marked. */
export const marked = (group: string): string => $(`#${group} .checked`).attr('val') ?? '';

export function mark(group: string, value: string): void {
  for (const option of $(`#${group} .vek-op`)) option.classList.toggle('checked', option.getAttribute('val') === value);
}

/** In a sale the detailed address begins with the names of its areas. `street` is the rest, so that they stand there once. */
const street = (address: string) => (isPresale ? address : address.replaceAll(areaNames(), ''));
const wholeAddress = (address: string) => (isPresale ? address : areaNames() + street(address));

let pickUpStoreId = '';

export function setPickUpStore(id: string, name: string): void {
  pickUpStoreId = id === '0' ? '' : id;
  $('#delivery_depot').text(name);
}

/** Fills the form from a record of the server, which calls the consignee "cnee". */
export function fillForm(record: ServerRecord): void {
  $('#department_contact').val(text(record, 'bill_cnee'));
  $('#department_tel').val(text(record, 'bill_cnee_tel'));
  setAreas(['bill_cnee_province', 'bill_cnee_city', 'bill_cnee_area'].map((field) => text(record, field)));
  $('#department_add').val(wholeAddress(text(record, 'bill_cnee_addr')));
  for (const field of ['delivery_contact', 'delivery_tel']) $(`#${field}`).val(text(record, field));
  setPickUpStore(text(record, 'delivery_depot_id'), text(record, 'delivery_depot_name'));
  $('#remark').val('');
}

export const readForm = () => ({
  department_contact: typed('department_contact'),
  department_tel: typed('department_tel'),
  ...Object.fromEntries(levels.map(({ field }, level) => [field, areaName(level)])),
  department_add: wholeAddress(typed('department_add')),
  delivery_contact: typed('delivery_contact'),
  delivery_tel: typed('delivery_tel'),
  delivery_depot_id: pickUpStoreId,
  remark: typed('remark'),
  delivery_mode: marked('delivery_mode'),
  ...(!isPresale && { freight_pay_mode: marked('freight_pay_mode') }),
});

/** Whether the form has all that its delivery mode needs. If not, the clerk is told, and led to the field that is missing. */
export function isFormComplete(choosePickUpStore: () => unknown): boolean {
  const deliveryMode = marked('delivery_mode');
  const isPickedUp = ['1', '2'].includes(deliveryMode);
  const focus = (field: string) => () => $(`#${field}`).trigger('focus');
  const checks: [isMissing: boolean, message: string, mend?: () => unknown][] = [
    [!typed('department_contact'), '收件人不能为空', focus('department_contact')],
    [!typed('department_tel'), '手机/固话不能为空', focus('department_tel')],
    [!isValidContact(typed('department_tel')), '请输入有效的手机号码/固话', focus('department_tel')],
    ...levels.map(({ label }, level): (typeof checks)[number] => [
      !areaName(level) && isAreaNeeded(level),
      `${label}不能为空`,
      () => chooseArea(level),
    ]),
    [!street(typed('department_add')).trim(), '详细地址不能为空', focus('department_add')],
    [!isPresale && !marked('freight_pay_mode'), '请选择快递费承担方式'],
    [isPickedUp && !typed('delivery_contact'), '提货人不能为空', focus('delivery_contact')],
    [isPickedUp && !typed('delivery_tel'), '提货人电话不能为空', focus('delivery_tel')],
    [deliveryMode === '2' && !pickUpStoreId, '提货店铺不能为空', choosePickUpStore],
  ];
  const gap = checks.find(([isMissing]) => isMissing);
  if (gap) void VekApiUI.showToast(gap[1], 1000).then(gap[2]);
  return !gap;
}
