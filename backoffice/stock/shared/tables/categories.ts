/*
 * Fills the table of goods categories with four fixed names, coded 01 to 04 by position.
 */
import { tables } from '../../../server/database';

declare module '../../../server/database' {
  interface Database {
    goodsCategories: { code: string; name: string }[];
  }
}

tables({
  goodsCategories: () => ['当季新品', '常规货品', '过季货品', '配饰'].map((name, at) => ({ code: `0${at + 1}`, name })),
});
