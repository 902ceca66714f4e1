import { Brel, checkStoreManager, definePage, VekApi, VekApiUI, type LoginUser } from 'core';
import { drawPart } from './_parts';
import { shared, viewer } from './_viewer';

/** Changes the stored user, unless somebody else has logged in since `known` was read. */
function remember(known: LoginUser, change: Partial<LoginUser>): void {
  const stored = VekApi.getLoginUser();
  if (stored.USERID === known.USERID && stored.DEPARTID === known.DEPARTID) VekApi.getLoginUser({ ...stored, ...change });
}

/** The store that the user works in. Other pages read it from the stored user. */
export const askStore = shared(async () => {
  const known = VekApi.getLoginUser();
  const DEPOTINF = Number(known.DEPARTID) ? await Brel.getDepotInfo(known.DEPARTID) : undefined;
  if (DEPOTINF) remember(known, { DEPOTINF });
  return DEPOTINF;
});

/** The name of the user's role, and whether he answers for a store. */
export const askRole = shared(async () => {
  let name = '';
  const isManager = await checkStoreManager((_, roles, manager, clerk) => {
    name = VekApi.getVal(manager ?? clerk ?? roles?.[0], 'role_name', '1') ?? '';
  });
  return { name, isManager };
});

async function askPhoto(): Promise<void> {
  const known = VekApi.getLoginUser();
  const record = await VekApi.getUserInfo();
  const [USERPHOTO, USER_SEX] = ['USER_IMG', 'USER_SEX'].map((name) => VekApi.getVal(record, name, '1'));
  remember(known, { ...(USERPHOTO && { USERPHOTO }), ...(USER_SEX && { USER_SEX }) });
}

let role = '';
let shownTo = '';

/** Who is logged in, and where. */
export const user = definePage({
  /** Shows at once what the phone remembers, then what the server says. */
  async loadUser() {
    const asker = viewer();
    if (shownTo !== asker) role = '';
    shownTo = asker;
    user.drawUser();
    if (!VekApi.getLoginUser().SESSIONKEY) return;
    const [{ name }] = await Promise.all([askRole(), askStore(), askPhoto()]);
    if (shownTo !== asker) return;
    role = name;
    user.drawUser();
  },

  drawUser() {
    const known = VekApi.getLoginUser();
    const read = (name: string) => String(known.USERTYPE) === '2' && VekApi.getVal(known.DEPOTINF, name, '1');
    drawPart('user', known.SESSIONKEY ? [known] : [], () => ({
      role, store: read('DEPARTMENT_NAME'), storeCode: read('DEPARTMENT_USER_ID'),
    }));
  },

  openUser() {
    VekApiUI.openWindow('base', 'userInfo', { title: '个人资料', content: 'html/user/index' });
  },

  /** Lets a clerk who helps in several stores say where he is today. */
  async chooseStore() {
    const known = VekApi.getLoginUser();
    VekApiUI.loader.show();
    const stores = await VekApi.invoke('keloBrelService.service.user.QueryUserDepartmentService', { user_id: known.USERID, system_type: 11 });
    if (!stores.success) return void VekApiUI.showToast(stores.msg || '获取用户所属店铺列表失败');
    const choice = await VekApiUI.showMiddleMenu({
      textTitle: '选择店铺', textData: stores.data, valueName: 'department_id', valueTextName: 'department_name', textDefault: known.DEPARTID,
    });
    const store = VekApi.getVal(choice?.value, 'department_id', '1');
    if (!store || store === known.DEPARTID) return;
    remember(known, { DEPARTID: store, DEPOTINF: undefined });
    // Every page starts anew for the other store, as after a login.
    VekApiUI.sendEvent('onLogin', VekApi.getLoginUser());
  },
});
