/*
 * Describes how the tour opens the position pages; `uploadAddress` gets no store and so falls back
 * to the user's own.
 */
import type { Openings } from '../../../tools/tour';

export const openings: Openings = {
  'html/depot/uploadAddress': { title: '上传店铺坐标', user: 'manager' },
  'html/depot/uploadBscAddress': { title: '上传办事处坐标', user: 'supervisor', params: { office_id: '31' } },
  'html/OA/update_coordinate': { title: '审批店铺坐标', user: 'office' },
  'html/OA/update_coordinate_details': { title: '审批店铺坐标', user: 'office', params: { depot_id: '101' } },
};
