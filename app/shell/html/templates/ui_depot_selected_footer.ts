/*
 * Tells the content page that the choice of depots is confirmed.
 */
import { definePage } from 'core';
import { callContent } from './_content';

export const footer = definePage({ onDepotCommit: () => callContent('onDepotSelected') });
