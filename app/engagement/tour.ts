/*
 * Gives the award page its opening parameter, one fixed message.
 */
import type { Openings } from '../../tools/tour';

export const openings: Openings = {
  'html/common/gold_award': { params: { data: '完成会员回访，获得5金币' } },
};
