import { service } from '../../server/service';

/** Whether a user also sells as a distributor: "0" no, "1" yes, "2" frozen. */
service('MiraBrelService.drp.background.common.QueryUserIdentityService', { form: 'invoke', keys: 'user_id' }, () => '0');
