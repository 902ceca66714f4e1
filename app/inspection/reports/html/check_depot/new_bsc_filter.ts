import { filterPanel } from 'kit';
import { groupsFrom } from '../../_filterGroups';

/** Narrows the report to business units, management types and regions. */
export const page = filterPanel(() => [() => groupsFrom('MiraBrelService.checkDepot.QueryManagerCheckReportFilterService')], {
  isWhole: true,
  hasHead: true,
  fallsBack: true,
});
