import { getSystemParameter, type ServerRecord, VekApiUI } from 'core';
import { covered, form, request, rowsOf, text } from 'kit';
import { me } from '../_person';
import type { Row } from './_rows';

const shiftGroups = [
  { item_value: '1', item_text: '公司班次', items: [] as ServerRecord[] },
  { item_value: '2', item_text: '店铺班次', items: [] as ServerRecord[] },
];
let lastGroup: string | undefined;

/** Loads the shifts of both groups, if they are missing. Answers false after a failure, which the user has seen. */
async function getShits(): Promise<boolean> {
  for (const group of shiftGroups.filter(({ items }) => !items.length)) {
    VekApiUI.loader.show();
    const query = { depot_id: me().DEPARTID, type: group.item_value };
    const { success, msg, data } = await request('keloBrelService.service.user.QueryShiftClerkService', query);
    if (!success) {
      void VekApiUI.showToast(msg || '获取班次列表失败');
      return false;
    }
    group.items = rowsOf(data).map((shift) => ({ shift_id: text(shift, 'shift_id'), shift_name: text(shift, 'shift_name') }));
  }
  return true;
}

export async function onChooseClerkShit({ name }: Row): Promise<void> {
  if (!(await getShits())) return;
  const choice = await VekApiUI.showMiddleMenu<ServerRecord>({
    textTitle: '请选择班次',
    textDatas: shiftGroups.map((group) => ({ ...group, checked: group.item_value === lastGroup })),
    valueName: 'shift_id',
    valueTextName: 'shift_name',
    textDefault: form.value(name),
  });
  if (!choice?.value) return;
  lastGroup = choice.choose_type;
  form.fill(name, choice.value.shift_id, choice.value.shift_name);
}

/** The two positions in a store, with the role ids that the company has set for them. A failure is shown. */
export async function getJobs(): Promise<{ value: string; valueText: string }[] | undefined> {
  const manager = await getSystemParameter('1094');
  const clerk = manager === undefined ? undefined : await getSystemParameter('1095');
  if (manager === undefined || clerk === undefined) return undefined;
  return [
    { value: manager, valueText: '店长' },
    { value: clerk, valueText: '店员' },
  ];
}

export async function chooseJob({ name, label }: Row): Promise<void> {
  const jobs = await covered(getJobs());
  if (jobs) await form.choose(name, label, jobs, ['value', 'valueText']);
}
