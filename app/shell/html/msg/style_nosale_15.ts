/*
 * Shows the list of styles in a window, with filter_condition fixed at 4.
 */
import { show } from './_shell';

show('html/index_style', { filter_condition: '4' });
