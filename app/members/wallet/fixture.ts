/*
 * Drives a test phone and its back office through a member's top-up, for browser tests. The
 * service names are used both to put another answer in place of the server's and to count
 * requests. A purchase runs from the plan page over the sheet with the pay types to the page that
 * takes the code, and the other helpers go on from there.
 */
import type { Frame } from '@playwright/test';
import { findService, type Handler } from '../../../backoffice/server/service';
import { expect } from '../../../tools/testing';
import type { TestPhone } from '../../../tools/testing/phone';

export const procedure = (name: string) => `Dorv_Payment.dll/Dorv_Payment/Q71_${name}`;
/**
 * Names and services pair up by position, so a new entry needs the same place on both sides.
 */
export const [scanned, issued, checked] = ['Input_VipPursePay', 'VipPursePayCode', 'App_Check_VipPursePay'].map(procedure);
export const written = 'miraBillsVipService.purse.UpdateVipPurseService';
export const silence = () => new Response('', { status: 502 });
export const real = (name: string): Handler => findService(name)!.handler;

/**
 * Starts from an empty wallet, so that the balance after one top-up equals the credited amount,
 * 550 for the plan used here.
 */
export const memberOf = ({ backoffice: { db } }: TestPhone) =>
  db.members.find(({ storeId, walletBalance }) => storeId === '101' && !walletBalance)!;

export async function payBy(phone: TestPhone, way?: string) {
  const sheet = await phone.page('html/UI/choose_pay_type');
  if (way) {
    await sheet.locator('#type').click();
    await sheet.locator('.choices').getByText(way).click();
  }
  await sheet.getByText('确认支付').click();
  await expect.poll(() => sheet.isDetached()).toBe(true);
}

export const open = (phone: TestPhone, name: string, vip_id: string, user = 'clerk') =>
  phone.open(`html/vip/purse/${name}`, { user, title: '充值', params: { vip_id, viptype_id: '51' } });

/** Buys a top-up of 550 for 500 by WeChat, and stops at the page that takes the code. */
export async function buy(phone: TestPhone, plans: Frame): Promise<Frame> {
  // Taken before the tap, so that the list cannot contain the page which this purchase opens.
  const former = phone.top.frames();
  await plans.locator('.vek-op', { hasText: '¥550' }).click();
  await payBy(phone);
  const page = await phone.page('html/vip/purse/pay_code', former);
  await expect(phone.top.locator('.scan-view')).toBeVisible();
  return page;
}

export async function showQrCode(page: Frame) {
  await page.getByText('二维码收款').click();
  await expect(page.getByAltText('收款二维码')).toBeVisible();
}

export async function expectBackAtPlans(phone: TestPhone): Promise<void> {
  await expect.poll(() => phone.windows(), { timeout: 10_000 }).toEqual(['test']);
  // The page hears of the payment a moment later, and takes no other top-up until then.
  await phone.top.waitForTimeout(300);
}
