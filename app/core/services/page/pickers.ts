import type { ServerRecord } from '../../runtime/types';
import { Vek } from '../../runtime/Vek';
import { VekApi } from '../../runtime/VekApi';
import { ask, tell } from '../../ui/ask';
import { VekApiUI } from '../../ui/VekApiUI';
import { shape } from '../../runtime/arguments';

type Fields = Record<string, any>;
type Callback<T = any> = (answer: T) => unknown;

/** Opens one of the app's pickers in a standard window, and waits for its answer. */
const askWindow = <T = any>(name: string, params: Fields): Promise<T | undefined> =>
  ask<T>({ url: 'base', name, inWindow: true, params });

const recordOnly = (answer: unknown): Fields | undefined => (Vek.isObject(answer) ? answer : undefined);
const isMulti = (options: Fields) => String(options.multi) === '1';

type OnStores = (filter: Fields, stores: { depot_user_ids?: string; depot_names?: string }) => unknown;

/**
 * Lets the user choose the stores for a report; with `single` "1" only one. The answer is kept as the page's store
 * filter. The callback gets it together with the codes and names of the chosen stores.
 */
export async function chooseDepotV2(options?: Fields | OnStores, callback?: OnStores): Promise<Fields | undefined> {
  const [fields, call] = shape<OnStores>(options, callback);
  const filter = recordOnly(
    await askWindow('depot_selected_v2', {
      eventName: 'onDepotSelectedV2',
      ...fields,
      title: '筛选',
      content: 'html/UI/depot_selected_v2',
      footer_file: 'html/templates/ui_depot_selected_footer_v2',
      footerEventName: 'onDepotSelectedV2',
    }),
  );
  if (!filter) return undefined;
  const stores: Fields = {};
  for (const name of ['depot_user_ids', 'depot_names']) {
    if (!filter[name]) continue;
    stores[name] = filter[name];
    delete filter[name];
  }
  VekApiUI._d_depot_filter = filter;
  call?.(filter, stores);
  return filter;
}

/** Lets the user choose retail companies, and keeps the answer as the page's company filter. */
export async function chooseCompanyV2(options?: Fields | Callback, callback?: Callback): Promise<Fields | undefined> {
  const [fields, call] = shape<Callback>(options, callback);
  const filter = recordOnly(
    await askWindow('depot_selected_v2_company', {
      title: '零售公司',
      content: 'html/UI/depot_selected_v2_company',
      showAll: '1',
      footer_file: 'html/templates/ui_depot_selected_footer_v2',
      footerEventName: 'onDepotCompanyChoosed',
      eventName: 'onDepotCompanyChoosedV2',
      ...fields,
    }),
  );
  if (!filter) return undefined;
  VekApiUI._d_company_filter = filter;
  call?.(filter);
  return filter;
}

/**
 * Lets the user choose a clerk, or several with `multi` "1". With `choose_type` "vip_extend" the list shows how many
 * members each clerk looks after, with "style_main" how many styles.
 */
export function chooseClerk(options?: Fields | Callback, callback?: Callback): Promise<ServerRecord | undefined> {
  const [fields, call] = shape<Callback>(options, callback);
  return tell(
    askWindow('chooseClerk', {
      title: '选择导购',
      choose_type: 'vip_extend',
      eventName: 'onchooseClerkChoosed',
      ...fields,
      content: 'html/main/choose_clerk_list',
      ...(isMulti(fields) ? { footer_file: 'html/templates/foot_select_btn' } : { multi: '0' }),
    }),
    call,
  );
}

const idOf = (user: Fields) => String(Vek.getVal(user, 'user_id', '1') ?? '');

/**
 * Lets the user choose another user, or several with `multi` "1". After each tick `onSingleUserChoose` gets all users
 * that are chosen so far; the page keeps them under `choose_key`.
 */
export async function chooseUser(options?: Fields | Callback, callback?: Callback): Promise<Fields | undefined> {
  const [{ onSingleUserChoose, ...fields }, call] = shape<Callback>(options, callback);
  const key = `choose${fields.choose_key || 'User'}`;
  const stop = VekApiUI.addEventCallback('onSingleUserChooseChanged', (user) => {
    if (!isMulti(fields) || !idOf(user)) return;
    const others = (VekApi.data(key) ?? []).filter((chosen: Fields) => idOf(chosen) !== idOf(user));
    const chosen = VekApi.data(key, user.checked ? [...others, user] : others);
    Vek.callFunction(onSingleUserChoose, user, chosen);
  });
  const footer = fields.showFooterBtn === false ? {} : { footer_file: 'html/templates/foot_select_btn' };
  const answer = await askWindow('chooseUser', {
    title: '选择用户',
    eventName: 'onchooseUserChoosed',
    choose_users: VekApi.data(key),
    ...fields,
    content: 'html/main/choose_user_list',
    ...(isMulti(fields) ? footer : { multi: '0' }),
  });
  stop();
  if (answer === undefined) return undefined;
  VekApi.data(key, answer.users);
  call?.(answer);
  return answer;
}

/** Lets the user choose any store of the company, in a dialog over the window. */
export function chooseAllDepot(options?: Fields | Callback, callback?: Callback): Promise<ServerRecord | undefined> {
  const [fields, call] = shape<Callback>(options, callback);
  const params = { title: '选择店铺', eventName: 'onchooseDepotChoosed', ...fields, content: '' };
  return tell(ask({ url: 'html/popover/choose_depot', name: 'chooseDepot', params }), call);
}

/** Lets the user choose filters in a panel from the right. `items` are the groups, `selectFilters` the current choice. */
export function chooseRightSlideFilters(options?: Fields | Callback, callback?: Callback): Promise<Fields | undefined> {
  const [fields, call] = shape<Callback>(options, callback);
  const name = fields.filterName || 'rightSlideFilters';
  const params = { items: [], selectFilters: {}, ...fields, eventName: `on${name}Choosed` };
  return tell(ask({ url: 'html/main/common_right_slide_filter', name, params }).then(recordOnly), call);
}

/** Lets the user choose one of her SMS templates. `msg_type` is the template's title, `content` its text. */
export const chooseSmsTemplate = (callback?: Callback): Promise<Fields | undefined> =>
  tell(
    askWindow('chooseSms', {
      title: '短信模板',
      content: 'html/main/tmpl_sms',
      footer_file: 'html/templates/foot_commit_btn',
      hideCommitBtn: '1',
      eventName: 'onchooseSms',
      rightBtnIcon: 'icon-f311',
    }),
    callback,
  );

/**
 * Lets the user choose a WeChat template. With a member's openid the opened window sends the message itself, and there
 * is no answer.
 */
export const chooseWxMsgTemplate = (callback?: Callback, vip_openid?: string): Promise<Fields | undefined> =>
  tell(
    askWindow('chooseWechatMsg', {
      title: '微信模板',
      content: 'html/main/tmpl_wxmsg',
      footer_file: 'html/templates/foot_commit_btn',
      hideCommitBtn: '1',
      eventName: 'onchooseWechatMsg',
      vip_openid,
    }),
    callback,
  );
