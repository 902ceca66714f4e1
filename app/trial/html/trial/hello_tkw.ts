/*
 * Adds a header to the hello page with the count from the shared module.
 */
import { $, basePage, changePage } from 'core';
import { count } from './_count';
import type { page } from './hello';

const base = basePage<typeof page>();

changePage<typeof page>({
  ready() {
    // Sets the count, so it has to run before the header reads it.
    base.ready();
    $('#header').text(`Hello ${count}`);
  },
});
