import { askRoles, Brel, definePage, getUserInfo, isStoreUser, roleAs, VekApi, VekApiUI } from 'core';
import { isInFront, text, today } from 'kit';
import { drawPart } from './_parts';
import { isLoggedIn, remember, storeId, viewer } from './_viewer';

async function askPhoto(): Promise<void> {
  const asker = viewer();
  const record = await getUserInfo();
  const [USERPHOTO, USER_SEX] = ['USER_IMG', 'USER_SEX'].map((name) => text(record, name));
  remember(asker, { ...(USERPHOTO && { USERPHOTO }), ...(USER_SEX && { USER_SEX }) });
}

/** The names of the users' roles, by user id. */
const roles = new Map<string | undefined, string>();
/** The names of stores that were chosen here, by store id. They are shown until the store's record has come. */
const storeNames = new Map<string, string>();

/** The logged-in user, with role and store. */
export const user = definePage({
  /** False in editions where a clerk can't change to another store. */
  canChangeStore: true,

  /** Shows the data that the phone has kept, and then the server's. */
  async loadUser(isAnew = false) {
    user.reShowUserInfo();
    if (!isLoggedIn()) return;
    // The photo is loaded only with `isAnew`: otherwise the login has just read it.
    await Promise.all([user.doSetUserInfo(), user.getDepotInfo(isAnew), isAnew && askPhoto()]);
    user.reShowUserInfo();
  },

  reShowUserInfo() {
    const known = VekApi.getLoginUser();
    const store = text(known.DEPOTINF, 'DEPARTMENT_NAME') || storeNames.get(storeId());
    const canChange = isStoreUser() && user.canChangeStore;
    drawPart('user', isLoggedIn() ? [known] : [], () => ({
      role: roles.get(known.USERID),
      store,
      choice: canChange ? store || '换店铺' : '',
      fixed: canChange ? '' : store,
      storeCode: text(known.DEPOTINF, 'DEPARTMENT_USER_ID'),
      isStoreUser: isStoreUser(),
    }));
  },

  /** Loads the role for the user's card. If the user has several, the role in the store is taken. */
  async doSetUserInfo() {
    const { USERID } = VekApi.getLoginUser();
    const { success, data } = await askRoles();
    const inStore = roleAs(data, 'store_manager') ?? roleAs(data, 'store_clerk');
    if (success) roles.set(USERID, text(inStore ?? data[0], 'role_name'));
  },

  /** Puts the record of the user's store into the stored user, where other pages read it. */
  async getDepotInfo(isAnew = false) {
    if (!storeId() || (VekApi.getLoginUser().DEPOTINF && !isAnew)) return;
    const asker = viewer();
    const DEPOTINF = await Brel.getDepotInfo(storeId());
    if (DEPOTINF) remember(asker, { DEPOTINF });
  },

  toEditUserInfo() {
    VekApiUI.openWindow('base', 'userInfo', { title: '个人资料', content: 'html/user/index' });
  },

  /** Lets a clerk who helps in several stores choose where she works today. */
  async onSelectUserDepots() {
    const asker = viewer();
    VekApiUI.loader.show();
    const stores = await VekApi.invoke('keloBrelService.service.user.QueryUserDepartmentService', {
      user_id: VekApi.getLoginUser().USERID,
      system_type: 11,
    });
    if (!(await isInFront())) return;
    if (!stores.success) return void VekApiUI.showToast(stores.msg || '获取用户所属店铺列表失败');
    const choice = await VekApiUI.showMiddleMenu({
      textTitle: '选择店铺',
      textData: stores.data,
      valueName: 'department_id',
      valueTextName: 'department_name',
      textDefault: storeId(),
    });
    const DEPARTID = text(choice?.value, 'department_id');
    if (!DEPARTID) return;
    storeNames.set(DEPARTID, text(choice?.value, 'department_name'));
    remember(asker, { DEPARTID, DEPOTINF: undefined, _chosenOn: today() });
    user.reShowUserInfo();
    // All pages begin anew with the other store, as after a login. This waits until the chooser has closed.
    setTimeout(() => VekApiUI.sendEvent('onLogin', VekApi.getLoginUser()), 500);
  },
});
