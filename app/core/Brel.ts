import { pageObject } from './runtime/Brel';
import { loadCss, loadScript } from './runtime/start';
import { confirmPermission } from './ui/permissions';

/** The page object: the page's start, its hooks, and the business members that all features share. */
export const Brel = Object.assign(pageObject, { loadCss, loadScript, confirmPermission });
