// A photo show as the server tells of it, in a list or alone.
import { type ServerRecord } from 'core';
import { text } from 'kit';

/** Told to every page when a photo show, or what people say about it, has changed. */
export const changed = 'onRefreshPhowtoshow';

export const idOf = (show: ServerRecord): string => text(show, 'photoshow_id', 'photoshowId');
