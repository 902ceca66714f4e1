/*
 * Lets an approval go ahead without looking for missing texts in the goods.
 */
import { changePage } from 'core';
import type { page } from './plandetail';

changePage<typeof page>({ checkCanCommit: (commit) => commit() });
