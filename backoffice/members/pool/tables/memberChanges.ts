import { clerkRole } from '../../../clerks/tables/people';
import { tables } from '../../../server/database';
import { day } from '../../../server/days';

/** The changes that a request asks for. Missing fields stay as they are. The state is "1" enabled or "2" disabled. */
export interface Changes {
  birthday?: [old: string, wanted: string];
  mobile?: [old: string, wanted: string];
  state?: [old: string, wanted: string];
  /** The id of the WeChat binding that has to be removed. */
  binding?: [old: string, wanted: string];
}

/** A clerk's request to change data of a member that only head office may change. */
export interface MemberChange {
  id: string;
  memberId: string;
  storeId: string;
  userId: string;
  /** The user of head office who has to decide. */
  approverId: string;
  reason: string;
  changes: Changes;
  /** "0" waiting, "1" agreed, "2" refused, "3" withdrawn. */
  state: string;
  at: string;
  decidedAt: string;
  /** True when the changes have been made in the member's record. */
  isApplied: boolean;
}

declare module '../../../server/database' {
  interface Database {
    memberChanges: MemberChange[];
  }
}

const reasons = ['会员换了手机号', '登记时生日写错', '会员要求停用', '', '换了微信号，需要重新绑定'];

tables({
  memberChanges(db) {
    const [approver, other] = db.users.filter(({ type, passwordHash }) => type === '0' && passwordHash);
    return db.stores
      .filter(({ kind }) => kind === 'store')
      .flatMap((store, nth) => {
        const clerks = db.users.filter((user) => user.storeId === store.id && !user.hasLeft && user.roleIds.includes(clerkRole));
        const members = db.members.filter((member) => member.storeId === store.id && member.clerkId && member.mobile);
        // The demo store has more requests than the others.
        return members.slice(0, nth ? 3 : 12).map((member, at) => {
          const state = String((at + nth) % 4);
          const { birthday, mobile, active, openId } = member;
          const kinds: Changes[] = [
            { mobile: [mobile, `199${mobile.slice(3)}`] },
            { birthday: [birthday, `${birthday.slice(0, 8)}${birthday.endsWith('15') ? '16' : '15'}`] },
            { state: [active ? '1' : '2', active ? '2' : '1'] },
            { mobile: [mobile, `198${mobile.slice(3)}`], birthday: [birthday, `${birthday.slice(0, 8)}08`] },
            openId ? { binding: [openId, '已解绑'] } : { mobile: [mobile, `177${mobile.slice(3)}`] },
          ];
          const changes = kinds[at % kinds.length]!;
          return {
            id: String(87001 + nth * 100 + at),
            memberId: member.id,
            storeId: store.id,
            userId: clerks[at % 3 ? 0 : 1 % clerks.length]!.id,
            approverId: (at % 4 === 3 ? other! : approver!).id,
            reason: reasons[at % reasons.length]!,
            changes,
            state,
            at: `${day(-at)} 11:${10 + at}:00`,
            decidedAt: ['1', '2'].includes(state) ? `${day(-at)} 15:${10 + at}:00` : '',
            isApplied: state === '1',
          };
        });
      });
  },
});
