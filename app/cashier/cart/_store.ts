import { Brel, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import { number } from 'kit';
import { depot_id, setStore } from '../_sale';
import { inTurn } from '../_saving';
import { bill } from './_bill';
import { floors } from './_floors';
import { callWindow } from './_lines';

/** The store that the cart works for: the user's own, unless he is a distributor, who may sell for any. */
export const store = definePage({
  /** Finds out whether the user is a distributor. False when that fails and he would rather leave than try again. */
  async checkDistributor(): Promise<boolean> {
    if (!['kqf', 'wum'].includes(VekApi.appConfig().channel ?? '')) return true;
    VekApiUI.loader.show();
    const { success, data } = await Brel.user.checkFcUser({ user_id: VekApi.getLoginUser().USERID });
    if (!success) {
      const question = { msg: '获取用户FC信息失败，是否重试', sureText: '重试', cancelText: '返回' };
      return (await VekApiUI.confirmPop(question)) === true && store.checkDistributor();
    }
    VekApi.data('fc_user', String(data) === '1');
    if (String(data) === '1') void store.offerSwitch();
    return true;
  },

  /** Offers the switch to another store at once, even before the current store's name is read. */
  async offerSwitch() {
    const own = { DEPARTMENT_ID: depot_id };
    callWindow('setHeadChooseDepot', { ...own, DEPARTMENT_NAME: '当前店铺' });
    const record = await Brel.getDepotInfo(depot_id);
    if (record && own.DEPARTMENT_ID === depot_id) callWindow('setHeadChooseDepot', { ...record, ...own });
  },

  /** Works for another store from now on. Changes still on their way belong to the former store's bill, and are sent first. */
  async switchStore(chosen: ServerRecord) {
    const id = number(chosen, 'department_id');
    if (id <= 0) return;
    await inTurn(async () => {
      if (String(id) === depot_id) return;
      setStore(String(id));
      floors.forgetFloor();
      bill.forget();
    });
    bill.retry();
  },
});
