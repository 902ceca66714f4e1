import { ecb } from '@noble/ciphers/aes.js';
import { Brel, getSystemParameter, isStoreUser, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { isInFront, recordOf, text } from 'kit';
import { isWeb } from '../_web';
import { storeId } from '../_viewer';

const refuse = (text: string): undefined => void VekApiUI.showToast(text);

/** Makes the address end in one slash. */
const root = (address: string) => address.replace(/\/?$/, '/');

/** Encrypts a text with AES in ECB mode, which the partner's system expects. */
function getAesString(text: string, key: string): string {
  const encoder = new TextEncoder();
  return btoa(String.fromCharCode(...ecb(encoder.encode(key)).encrypt(encoder.encode(text))));
}

/** The company of a store; an empty record after a failure. */
async function getDepotCompanyInfo(query: { depart_id: string; user_type: string }): Promise<ServerRecord> {
  const { data } = await VekApi.microservice('mira-service-mobile/api/mobile/user/dealer', query);
  return recordOf(data) ?? {};
}

interface System {
  /** The code of the system parameter with the partner's address. */
  parameter: string;
  name: string;
  hideCopy?: boolean;
  /** Logs the user in, and answers the address to open. Undefined after a failure, which the user has seen. */
  enter(address: string): Promise<string | undefined>;
}

/** The partners' systems, by the window names of their menus. */
const systems: Record<string, System> = {
  hcyd_retail_app: {
    parameter: '1156',
    name: '云店登录地址',
    async enter(address) {
      const user = await VekApi.getUserInfo(undefined, null, () => refuse('获取用户信息失败，请重试'));
      if (!user) return undefined;
      const { data } = await VekApi.get(address, { Id: text(user, 'user_code'), type: '7' }, null, null, null, 'json');
      const isDone = ['0', '0000'].includes(text(data, 'code')) && isWeb(data.results);
      return isDone ? data.results : refuse('获取云店登录地址失败');
    },
  },

  jbscdh: {
    parameter: '1157',
    name: '金币商城登录地址',
    async enter(address) {
      const form = { act: 'login', op: 'token', secret: VekApi.appConfig().goldMallSecret, key: 'tkw' };
      const { data } = await VekApi.post(`${root(address)}mobile/index.php?act=login&op=token`, form, null, null, null, 'json');
      const token = text(data?.datas, 'access_token');
      if (!token || text(data, 'code') !== '200') return refuse(text(data, 'error') || '获取金币商城登录token失败');
      const { USERID: id, USERNAME: name } = VekApi.getLoginUser();
      const query = Object.entries({ id, name, sign: VekApi.MD5(`id=${id}&token=${token}`) }).filter(([, value]) => value);
      return `${root(address)}dist/index.html?${query.map(([key, value]) => `${key}=${encodeURIComponent(value!)}`).join('&')}`;
    },
  },

  pk_activity_list: {
    parameter: '1165',
    name: 'PK活动系统登录地址',
    hideCopy: true,
    async enter(address) {
      const user = await VekApi.getUserInfo();
      if (!user) return undefined;
      // A field that the record lacks is `undefined`, and so is left out of the JSON text below.
      const [mobile, userName, userNo] = ['user_mobile', 'user_name', 'user_code'].map((name) => Vek.getVal(user, name, '1'));
      const person = { mobile, userName, userNo, companyId: '', companyName: '', storeId: '', storeName: '' };
      if (isStoreUser()) {
        const store = await Brel.getDepotInfo(storeId());
        if (!store) return undefined;
        const dealer = await getDepotCompanyInfo({ depart_id: storeId(), user_type: '2' });
        person.storeId = text(store, 'DEPARTMENT_USER_ID');
        person.storeName = text(store, 'DEPARTMENT_NAME');
        person.companyId = text(dealer, 'DEPARTMENT_USER_ID');
        person.companyName = text(dealer, 'DEPARTMENT_NAME');
      }
      const code = getAesString(JSON.stringify(person), VekApi.appConfig().pkActivityKey);
      return `${root(address)}?params=${encodeURIComponent(code)}`;
    },
  },

  chapingguanli: {
    parameter: '1170',
    name: '差评管理系统地址',
    hideCopy: true,
    async enter(address) {
      if (!storeId()) return refuse('差评管理系统只允许店铺账号登录，请切换店铺账号！');
      const store = await Brel.getDepotInfo(storeId());
      if (!store) return undefined;
      const code = text(store, 'DEPARTMENT_USER_ID');
      return code ? `${root(address)}?storeNo=${encodeURIComponent(code)}` : refuse('获取店铺信息失败，请重试！');
    },
  },
};

export const isPartner = (name: string): boolean => Object.hasOwn(systems, name);

/** The user may spend gold in the partner's mall, so the pages with her gold load it again when she comes back. */
function tellOfGold(): void {
  const stop = VekApiUI.onWindowShow(() => {
    stop();
    VekApiUI.sendEvent('backGole');
  });
}

/** Logs the user in to a partner's system and opens it. A failure is shown. */
export async function openPartner(name: string, params: ServerRecord): Promise<void> {
  const system = systems[name]!;
  VekApiUI.loader.show();
  const address = await getSystemParameter(system.parameter, VekApi.getLoginUser().USERID);
  if (address === undefined) return;
  if (!isWeb(address)) return refuse(`尚未配置${system.name}或地址格式不对，请检查系统参数${system.parameter}`);
  const content = await system.enter(address);
  if (!content || !(await isInFront())) return;
  VekApiUI.openWindow('base', name, { ...params, content, showShare: false, ...(system.hideCopy && { hideCopy: true }) });
  if (name === 'jbscdh') tellOfGold();
}
