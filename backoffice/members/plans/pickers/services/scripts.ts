/*
 * Lets clerks search the service scripts and keep favourites. The scripts are the same for
 * everybody, while `keptScripts` holds pairs of user and script. Adding and deleting change those
 * pairs, and the search reads them to mark or select the caller's own.
 */
import { byId } from '../../../../server/lookup';
import { Refusal, service } from '../../../../server/service';

const huasu = 'com.kelo.app.service.huasu';

service(`${huasu}.GetAppHuasuShaiService`, { form: 'invoke', keys: '' }, ({ db }) =>
  db.scriptTypes.map(({ id, name }) => ({ dict_id: id, dict_name: name })),
);

service(
  `${huasu}.QueryAppHuasuInfoService`,
  {
    form: 'invoke',
    keys: 'pageindex pagesize user_id type words_typeid search',
    whose: { words_typeid: 'anybody: all stores have the same scripts' },
    search: 'search',
  },
  (ask) => {
    const { db, user, text } = ask;
    const kept = new Set(db.keptScripts.filter(({ userId }) => userId === user.id).map(({ scriptId }) => scriptId));
    // Type "1" narrows the search to the caller's favourites. An empty `words_typeid` stands for
    // all types.
    const found = db.serviceScripts.filter(
      ({ id, typeId, question, answer }) =>
        (text('type') !== '1' || kept.has(id)) && ['', typeId].includes(text('words_typeid')) && ask.matches(question, answer),
    );
    return ask.page(
      found.map(({ id, typeId, question, answer }) => ({
        words_id: id,
        words_typeid: typeId,
        words_question: question,
        words_answer: answer,
        IS_KEEP: kept.has(id) ? '已收藏' : '未收藏',
      })),
    );
  },
);

service(
  `${huasu}.InsetAppHuasuService`,
  {
    form: 'invoke',
    keys: 'user_id words_id words_typeid words_question words_answer create_name',
    whose: { words_id: 'anybody: all stores have the same scripts', words_typeid: 'anybody: all stores have the same scripts' },
  },
  ({ db, user, text }) => {
    const scriptId = text('words_id');
    if (!byId(db.serviceScripts, scriptId)) throw new Refusal('该话术已删除');
    // Refusing a second entry keeps each pair unique, so a single deletion is enough to drop a
    // favourite.
    if (db.keptScripts.some((kept) => kept.userId === user.id && kept.scriptId === scriptId)) throw new Refusal('该话术已收藏');
    db.keptScripts.push({ userId: user.id, scriptId });
  },
);

service(
  `${huasu}.DeleteAppHuasuService`,
  { form: 'invoke', keys: 'user_id words_id', whose: { words_id: 'anybody: all stores have the same scripts' } },
  ({ db, user, text }) => {
    const at = db.keptScripts.findIndex((kept) => kept.userId === user.id && kept.scriptId === text('words_id'));
    // This has to come before the splice: with -1, `splice` would remove the last entry of the
    // table, which may be another user's favourite.
    if (at < 0) throw new Refusal('该话术没有收藏');
    db.keptScripts.splice(at, 1);
  },
);
