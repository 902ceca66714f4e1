import { service } from '../../server/service';

/** As what a user sells for the company beside the store, and what that is going to earn. */
service('MiraBrelService.commission.QueryUserIdentitysService', { form: 'invoke', keys: '' }, () => [
  { identityCode: 'FC', state: 1, earnMoney: '1286.50' },
  { identityCode: 'FD', state: 2, earnMoney: '320.00' },
  { identityCode: 'FCP', state: 0, earnMoney: '' },
  { identityCode: 'SMB', state: 0, earnMoney: '' },
]);
