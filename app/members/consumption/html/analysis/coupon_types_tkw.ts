/*
 * Makes the coupon report begin with eight fixed groups in this edition.
 */
import { changePage } from 'core';
import type { page } from './coupon_types';

changePage<typeof page>({
  getPageParams: () => ({
    coupontype_id: 'Q00001564,Q00001562,Q00001565,Q00001566,Q00001567,Q00001568,Q00001569,Q00001570',
  }),
});
