import { service } from '../../server/service';

// Nobody sets learning tasks or tests yet, so nothing waits for anybody.

service(
  'MiraBrelService.background.learning.QueryLearningPendingTaskNumService',
  { form: 'invoke', keys: 'user_id depot_id learn_type' },
  () => ({ PENDING: 0 }),
);

service('mira-service-mobile/api/mobile/examscheme/app/query/count', { form: 'microservice', keys: 'userId type' }, () => ({
  count: 0,
}));
