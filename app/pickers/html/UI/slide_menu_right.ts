/*
 * Builds the exported page by handing 'Right' to the shared `defineSlideMenu`.
 */
import { defineSlideMenu } from '../../_menu';

export const page = defineSlideMenu('Right');
