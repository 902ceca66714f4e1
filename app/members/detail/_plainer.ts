import type { Figure } from './_figures';
import type { page } from './html/vip/index';

type Page = typeof page;

/**
 * What the simpler forms of the member's page have in common: they have no wallet and no 365 care, and they tell the list when
 * they close.
 */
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
