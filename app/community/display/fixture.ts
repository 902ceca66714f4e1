import type { Frame, Locator } from '@playwright/test';
import type { DisplayReport } from '../../../backoffice/community/display/tables/displayTasks';
import { submit } from '../../../backoffice/community/display/workflow';
import { day } from '../../../backoffice/server/days';
import { expect, pickPhoto, tapAgain } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

export const display = (name: string): string => `mira-service-mobile/api/mobile/displaytask/app/${name}`;
export const pageOf = (name: string): string => `html/community/display/${name}`;

/**
 * Leaves only one task in the back office, on which no store has begun. A task with photos has two items, a window and a
 * fitting room.
 */
export function leaveTask(phone: TestPhone, place = 0): string {
  const { db } = phone.backoffice;
  const task = db.displayTasks[place]!;
  const [first] = db.displayItems;
  const item = { ...first!, taskId: task.id, takes: 'pic' };
  db.displayItems =
    task.kind === '1'
      ? []
      : [
          { ...item, id: '1', name: '橱窗', samples: first!.samples.slice(0, 1) },
          { ...item, id: '2', name: '试衣间', samples: [] },
        ];
  db.displayReports = [];
  db.displayTasks = [task];
  return task.id;
}

export const item = (page: Frame, name: string): Locator => page.locator('.display-item', { hasText: name });

export async function unfold(page: Frame, name: string): Promise<Locator> {
  await item(page, name).locator('.card-head').click();
  await expect(item(page, name).locator('.slide-ico')).toHaveClass(/dw/);
  return item(page, name);
}

/** Leaves a single task, and opens its page, which begins the demo store's report. */
export async function begin(phone: TestPhone) {
  const task_id = leaveTask(phone);
  await phone.open(pageOf('display_task_detail'), { user: 'manager', title: '任务详情', params: { task_id } });
  await expect.poll(() => phone.backoffice.db.displayReports.length).toBe(1);
  return { task_id, report: phone.backoffice.db.displayReports[0]! };
}

export const openTask = (phone: TestPhone, task_id: string, user = 'manager') =>
  phone.open(pageOf('display_task_detail'), { user, title: '任务详情', params: { task_id } });

/** Takes a photo, without waiting for its upload. */
export async function photograph(phone: TestPhone, place: Locator): Promise<void> {
  await tapAgain(place.locator('.photo-add'));
  await pickPhoto(phone);
}

/** Adds one photo to each place, as if taken on another phone. */
export function fill({ backoffice }: TestPhone, report: DisplayReport): void {
  const places = [
    ['1', backoffice.db.displayItems[0]!.samples[0]!.id],
    ['2', '-1'],
  ] as const;
  report.effects = places.map(([itemId, sampleId]) => ({ id: `9${itemId}`, itemId, sampleId, type: '0', path: 'a.svg' }));
}

export async function openReview(phone: TestPhone) {
  const { task_id, report } = await begin(phone);
  submit(report, `${day()} 10:00:00`);
  const params = { task_id, report_id: report.id, department_id: '101', reviewType: '0' };
  const page = await phone.open(pageOf('display_list_detail'), { user: 'supervisor', title: '任务审核', params });
  return { page, params, report, room: await unfold(page, '试衣间') };
}
