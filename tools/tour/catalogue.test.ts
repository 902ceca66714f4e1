/*
 * Picks a page in the panel beside the phone and checks that it opens with an amount on show;
 * panel and pages draw on the same back office.
 */
import { expect, test } from '@playwright/test';
import { createBackoffice } from '../../backoffice';
import { serve } from '../serve';
import { answerPages } from './catalogue';

test('a developer opens any page of an edition from the panel beside the phone', async ({ browser }) => {
  const backoffice = createBackoffice();
  const site = await serve(backoffice, { onPages: (address) => answerPages(address, backoffice.db) });
  const page = await browser.newPage({ viewport: { width: 1280, height: 900 } });
  await page.goto(`${site.origin}/?edition=tkw&page=`);
  await page.evaluate((login) => window.phone!.store.set('userinfo', login), JSON.stringify(backoffice.signIn('clerk')));
  // Only this edition has the page, and its opening reads a style from the records.
  const name = await page.locator('#pages option[value*="商品主推明细"]').first().getAttribute('value');
  // The whole label is typed, as `answerPages` compares names exactly and answers any other text
  // with the list.
  await page.getByLabel('页面', { exact: true }).fill(name!);
  await page.getByLabel('页面', { exact: true }).press('Enter');
  // `entriesOf` strips the suffix, so `_tkw` here shows that the app itself chose the variant.
  const opened = page.frameLocator('iframe[src*="shop_analysis_tkw"]');
  await expect(opened.getByText(/^￥?¥?[\d.]+/).first()).toBeVisible();
  await page.close();
  await site.close();
});
