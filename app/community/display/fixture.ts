import type { Frame, Locator } from '@playwright/test';
import { expect } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

export const display = (name: string): string => `mira-service-mobile/api/mobile/displaytask/app/${name}`;
export const pageOf = (name: string): string => `html/community/display/${name}`;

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
