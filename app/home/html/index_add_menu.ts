/*
 * Starts the side menu with `end` once the page is ready.
 */
import { definePage } from 'core';
import { sideMenu } from '../_sideMenu';

definePage({ ready: () => sideMenu.startMenu('end') });
