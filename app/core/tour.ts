/*
 * Sets the parameters with which a confirmation pop-up is opened.
 */
import type { Openings } from '../../tools/tour';

export const openings: Openings = {
  'html/UI/transparent_pop': { params: { kind: 'confirm', msg_op: '确定要作废这张单据吗？', withCancel: true } },
};
