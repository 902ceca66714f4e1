/*
 * Shows the list of members in a window, with filter_condition fixed at 5.
 */
import { show } from './_shell';

show('html/index_vip', { filter_condition: '5' });
