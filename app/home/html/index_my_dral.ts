import { changePage } from 'core';
import type { menus } from '../_menus';

/** This edition has three tiles in a row, with glyphs in place of pictures. */
changePage<typeof menus>({ grid: { template: 'menu', col: 3, showIconImage: false } });
