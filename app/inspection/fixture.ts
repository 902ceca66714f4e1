import type { Frame, Locator } from '@playwright/test';
import { expect } from '../../tools/testing';
import type { TestPhone } from '../../tools/testing/phone';

export const inspection = 'MiraBrelService.checkDepot';
export const content = `${inspection}.CheckDepotContentService`;
export const saveItem = `${inspection}.SaveCheckDepotReportItemsService`;
export const createReport = `${inspection}.CreateReportService`;
export const inspectorId = '3003';

/** Answers a question over the window: this one, with yes unless told otherwise. */
export async function answer(phone: TestPhone, question: string, button = '.surebtn'): Promise<void> {
  const popUp = await phone.page('html/UI/transparent_pop');
  await expect(popUp.getByText(question)).toBeVisible();
  await popUp.locator(button).click();
  await expect.poll(() => popUp.isDetached()).toBe(true);
}

/** Adds a picture of the album to the photos of a form. */
export async function addPhoto(phone: TestPhone, form: Frame | Locator): Promise<void> {
  const photos = form.locator('.photo-box .photo');
  const count = await photos.count();
  await form.locator('.photo-box .photo-add').click();
  for (const name of ['相 册', '照片 2', '完成']) await phone.top.getByRole('button', { name, exact: true }).click();
  await expect(photos).toHaveCount(count + 1);
}
