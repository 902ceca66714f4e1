/*
 * Lays out its page once it is ready, nothing more.
 */
import { definePage, VekApiUI } from 'core';

export const page = definePage({ ready: () => VekApiUI.initLayout() });
