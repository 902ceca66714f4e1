import type { Frame, Locator } from '@playwright/test';
import { expect } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

export const display = (name: string): string => `mira-service-mobile/api/mobile/displaytask/app/${name}`;
export const pageOf = (name: string): string => `html/community/display/${name}`;

/** Answers a question over the window: this one, with yes unless told otherwise. */
export async function answer(phone: TestPhone, question: string, button = '.surebtn'): Promise<void> {
  const popUp = await phone.page('html/UI/transparent_pop');
  await expect(popUp.getByText(question)).toBeVisible();
  await popUp.locator(button).click();
  await expect.poll(() => popUp.isDetached()).toBe(true);
}

/** Adds a picture of the album. */
export async function addPhoto(phone: TestPhone, place: Frame | Locator): Promise<void> {
  await place.locator('.photo-add').click();
  for (const name of ['相 册', '照片 2', '完成']) await phone.top.getByRole('button', { name, exact: true }).click();
}

/** Leaves the back office this one of its tasks, on which no store has begun; with photos it has a window and a fitting room. */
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
