import { definePage, VekApiUI } from 'core';

/** Explains how commissions are calculated. */
export const page = definePage({ ready: () => VekApiUI.initLayout() });
