import { changePage } from 'core';
import type { menus } from '../_menus';

/** This edition shows three tiles in a row, with icons instead of pictures. */
changePage<typeof menus>({ grid: { template: 'menu', col: 3, showIconImage: false } });
