/*
 * Builds its page from the groups that the opener passes in.
 */
import { openersPanel } from '../../_panel';

export const page = openersPanel();
