import { basePage, changePage, definePage, Vek, VekApi, VekApiUI, type ServerRecord } from 'core';
import { oneOrMany, onDoubt, text } from 'kit';
import type { page } from './index_my';
import { drawPart } from '../_parts';
import type { user } from '../_user';
import { isLoggedIn, viewer } from '../_viewer';

/** As what a person can sell for the company, in the order in which it is shown. */
const codes = ['FC', 'FD', 'FCP', 'SMB'];

interface Identity {
  code: string;
  /** 0 not applied for, 1 in use, 2 frozen. */
  state: number;
  earned: string;
}

/** What the server last said of each identity of `owner`. One that it never named can be applied for. */
const known = new Map<string, ServerRecord>();
let owner = '';

function identityOf(code: string): Identity {
  const record = known.get(code);
  return { code, state: Vek.getFloatValue(text(record, 'state')), earned: text(record, 'earnMoney') || '0.00' };
}

/** In place of sales, this edition shows what its people earn as distributors. */
const identities = definePage({
  async getUserIdentity(call: (records: ServerRecord[]) => void) {
    const asker = viewer();
    const { success, data, error, msg } = await VekApi.invoke('MiraBrelService.commission.QueryUserIdentitysService', {});
    // Somebody else has logged in meanwhile.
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
    // An application without an answer may have been granted.
    onDoubt(loadIdentities);
  },

  onShowed() {
    loadIdentities();
    base.onShowed();
  },
});
