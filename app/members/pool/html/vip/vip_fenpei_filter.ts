import { filterPanel } from 'kit';
import { activity, groupsOfYears } from '../../../list/_filterGroups';

/** The side filter of the pool's lists. */
export const page = filterPanel(() => groupsOfYears(activity()));
