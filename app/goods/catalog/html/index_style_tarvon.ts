import { changePage } from 'core';
import type { page } from './index_style';

/** What sells best comes first. */
changePage<typeof page>({ getFirstSort: () => '3' });
