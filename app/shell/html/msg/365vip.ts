/*
 * Shows the page's content in a window, with no further parameters.
 */
import { show } from './_shell';

show('html/msg/365vip_content');
