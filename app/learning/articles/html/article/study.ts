/*
 * Passes '2' to `drawPublished` once the page is ready.
 */
import { definePage } from 'core';
import { drawPublished } from '../../_published';

definePage({ ready: () => drawPublished('2') });
