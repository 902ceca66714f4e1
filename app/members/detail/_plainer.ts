import type { Figure } from './_figures';
import type { page } from './html/vip/index';

type Page = typeof page;

/** What the plainer forms of the page have in common: no wallet, no 365 care, and the list hears of them when they close. */
export const plainer = (base: Page): Partial<Page> => ({
  isEditable: () => true,
  showEntries() {},
  showBalance() {},
  watchWallet() {},
  watchSex() {},
  onPhotoSaved() {},

  onKeyBackCall() {
    base.tellOpener();
    return true;
  },
});

export const withoutTap = (figure: Figure): Figure => ({ ...figure, tap: undefined });
