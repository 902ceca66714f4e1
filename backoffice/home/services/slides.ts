import { roleChange } from '../../clerks/roleChange';
import { service } from '../../server/service';

service('mira-service-mobile/api/mobile/carousel/query/carousel', { form: 'microservice', keys: 'depotId' }, ({ db }) =>
  db.slides.map(({ kind, refId, picture }) => ({
    REF_ID: refId,
    type: Number(kind),
    COVER_IMG: picture,
    IMG_TYPE: 'attachment',
  })),
);

service('mira-service-mobile/api/mobile/settinglogin/app/query', { form: 'microservice', keys: '' }, ({ db }) => {
  const splash = db.splashes.at(-1);
  if (!splash) return {};
  return {
    settingId: splash.id,
    canCount: splash.showsSeconds ? '1' : '0',
    canSkip: splash.canSkip ? '1' : '0',
    countSeconds: String(splash.seconds),
    subList: splash.slides.map(({ kind, refId, picture }) => ({ refId, type: Number(kind), coverImg: picture })),
  };
});

/**
 * The latest change of the user's roles that the user hasn't read about. It is returned until the message is read; the page
 * itself shows it only once.
 */
service('mira-service-mobile/api/mobile/msgnotify/show/rolemsg', { form: 'microservice', keys: '' }, ({ db, user }) => {
  const told = db.notifications.filter((one) => one.userId === user.id && one.kindName === roleChange && !one.read).at(-1);
  return told ? { MSG_ID: told.id, MSG_REMARK: told.title } : {};
});
