import type { Database } from './database';
import { demoLogins } from '../clerks/tables/people';
import { loginRecord } from '../shell/services/session';

/** The record that a phone stores when this user has signed in. */
export function signIn(db: Database, code: string) {
  const user = db.users.find((found) => found.code === code);
  if (!user) throw new Error(`No user signs in as "${code}"`);
  return { ...loginRecord(db, user), USER_SEX: user.sex, _usercode: code };
}

/** What the panel beside the phone offers: users to sign in as, codes to scan, and places to be at. */
export function demo(db: Database, editions: { code: string; name: string }[]) {
  const [sku, other] = db.stock
    .filter((row) => row.storeId === '101' && row.free > 2)
    .map((row) => db.skus.find(({ id }) => id === row.skuId)!);
  const member = db.members[0]!;
  return {
    editions,
    users: demoLogins.map(({ code, password, role }) => {
      const record = signIn(db, code);
      return {
        name: record.USERNAME,
        note: role,
        store: { userinfo: JSON.stringify(record) },
        secrets: { [`password:${code}`]: password },
      };
    }),
    codes: [
      { name: '商品条码', code: sku!.barcode },
      { name: '商品编号', code: other!.id },
      { name: '款号', code: other!.styleId },
      { name: '吊牌印刷码', code: `${other!.id}00000001` },
      { name: '会员卡', code: member.cardNo },
      { name: '顾客的付款码', code: '134567890123456789' },
      { name: '余额不足的付款码', code: '134567890123450001' },
      { name: '要输密码的付款码', code: '134567890123450002' },
    ],
    places: db.stores.filter(({ lng }) => lng !== null).map(({ name, lng, lat }) => ({ name, longitude: lng, latitude: lat })),
  };
}
