import { filterPanel } from 'kit';
import { activity, groupsOfYears } from '../../../list/_filterGroups';

/** Asks which members the lists of the pool show. */
export const page = filterPanel(() => groupsOfYears(activity()));
