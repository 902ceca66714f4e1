import { basePage, changePage, definePage, Vek, VekApi, VekApiUI, type ServerRecord } from 'core';
import { oneOrMany, onDoubt, text } from 'kit';
import type { page } from './index_my';
import { drawPart } from '../_parts';
import type { user } from '../_user';
import { isLoggedIn, viewer } from '../_viewer';

/** The codes of the distributor roles, in the order of the screen. */
const codes = ['FC', 'FD', 'FCP', 'SMB'];

interface Identity {
  code: string;
  /** 0 when the user hasn't applied for the role, 1 when it is in use, 2 when it is frozen. */
  state: number;
  earned: string;
}

/** The server's records of the roles of `owner`, by their codes. The user can apply for a role without a record. */
const known = new Map<string, ServerRecord>();
let owner = '';

function identityOf(code: string): Identity {
  const record = known.get(code);
  return { code, state: Vek.getFloatValue(text(record, 'state')), earned: text(record, 'earnMoney') || '0.00' };
}

/** The user's earnings as a distributor, which this edition shows instead of sales. */
const identities = definePage({
  async getUserIdentity(call: (records: ServerRecord[]) => void) {
    const asker = viewer();
    const { success, data, error, msg } = await VekApi.invoke('MiraBrelService.commission.QueryUserIdentitysService', {});
    // Another user has logged in meanwhile.
    if (asker !== viewer()) return;
    if (success) call(oneOrMany(data));
    else void VekApiUI.showToast(error || msg || '获取用户信息失败');
  },

  getClerkIndex(records: ServerRecord[]) {
    for (const record of records) known.set(text(record, 'identityCode'), record);
    drawPart('identities', codes.map(identityOf), ({ code, state }) => ({
      caption: state ? `${code}预期收益` : `申请成为${code}`,
      isOwn: state !== 0,
      isFrozen: state === 2,
      canApply: state === 0,
    }));
  },

  onApply({ code: drp_role_code, state }: Identity) {
    if (state) {
      VekApiUI.openWindow('base', 'fc_sy', { title: `${drp_role_code}收益`, content: 'html/kqf/fc_sy', drp_role_code, state });
    } else {
      VekApiUI.openWindow('base', 'apply', { title: `申请成为${drp_role_code}`, content: 'html/kqf/apply', drp_role_code });
    }
  },
});

function loadIdentities(): void {
  if (owner !== viewer()) {
    owner = viewer();
    known.clear();
    drawPart('identities', []);
  }
  if (isLoggedIn()) void identities.getUserIdentity(identities.getClerkIndex);
}

const base = basePage<typeof page>();

changePage<typeof page & typeof user>({
  canChangeStore: false,

  parts: { ...base.parts, identities: loadIdentities },

  ready() {
    base.ready();
    // The server may have granted a role although its answer got lost.
    onDoubt(loadIdentities);
  },

  onShowed() {
    loadIdentities();
    base.onShowed();
  },
});
