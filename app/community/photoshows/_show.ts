// The record of a photo show, as lists and single requests return it.
import { type ServerRecord } from 'core';
import { text } from 'kit';

/** The event for all pages that a photo show, its comments or its praises have changed. It carries the id, but none for a new post. */
export const changed = 'onRefreshPhowtoshow';

export const idOf = (show: ServerRecord): string => text(show, 'photoshow_id', 'photoshowId');
