import { filterPanel } from 'kit';
import { groupsFrom } from '../../_filterGroups';

/** The report's filter: business units, management types and regions. */
export const page = filterPanel(() => [() => groupsFrom('keloBrelService.serviceCkdepot.QueryPosCKReportFilterService')], {
  isWhole: true,
  hasHead: true,
  fallsBack: true,
});
