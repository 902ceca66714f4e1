import { changePage, Vek, VekApi, VekApiUI, type ServerRecord } from 'core';
import type { figures } from '../_figures';
import { drawPart } from '../_parts';
import { viewer } from '../_viewer';

/** As what a person can sell for the company, in the order in which it is shown. */
const codes = ['FC', 'FD', 'FCP', 'SMB'];

interface Identity {
  code: string;
  /** 0 not applied for, 1 in use, 2 frozen. */
  state: number;
  earned: string;
}

/** What the server says of an identity. One that it doesn't name can be applied for. */
function identityOf(code: string, records: ServerRecord[]): Identity {
  const record = records.find((one) => Vek.getVal(one, 'identityCode', '1') === code);
  const read = (name: string) => Vek.getVal(record, name, '1');
  return { code, state: Vek.getFloatValue(read('state')), earned: String(read('earnMoney') || '0.00') };
}

let shownTo = '';

/** In place of sales, this edition shows what its people earn as distributors. */
changePage<typeof figures & { openIdentity(identity: Identity): void }>({
  async loadFigures() {
    const asker = viewer();
    if (shownTo !== asker) drawPart('figures', []);
    shownTo = asker;
    if (!VekApi.getLoginUser().SESSIONKEY) return;
    const { success, data, msg } = await VekApi.invoke('MiraBrelService.commission.QueryUserIdentitysService', {});
    // Somebody else has logged in meanwhile.
    if (shownTo !== asker) return;
    if (!success) return void VekApiUI.showToast(msg || '获取用户信息失败');
    drawPart('figures', codes.map((code) => identityOf(code, [data].flat())), ({ code, state, earned }) => ({
      sum: earned,
      name: state ? `${code}预期收益` : `申请成为${code}`,
      isOwn: state > 0,
      isFrozen: state === 2,
      canApply: state === 0,
    }));
  },

  openIdentity({ code: drp_role_code, state }) {
    if (state) {
      VekApiUI.openWindow('base', 'fc_sy', { title: `${drp_role_code}收益`, content: 'html/kqf/fc_sy', drp_role_code, state });
    } else {
      VekApiUI.openWindow('base', 'apply', { title: `申请成为${drp_role_code}`, content: 'html/kqf/apply', drp_role_code });
    }
  },
});
