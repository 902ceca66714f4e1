/*
 * Lets a member claim points from the schemes that are open today. The query lists them with the
 * claims left, and the second service checks both again before it records the claim and books the
 * points through changePoints. The limit is counted from pointsClaims, so a claim must be recorded
 * whenever its points are given.
 */
import { day } from '../../server/days';
import { type Ask, Refusal, service } from '../../server/service';
import { byId } from '../../server/lookup';
import { changePoints } from '../points';
import { served } from '../served';
import type { ClaimScheme } from '../tables/schemes';

const path = 'mira-service-bills/api/bills/vip/vipintegralgetactivity';

const askedMember = (ask: Ask) => served(ask, byId(ask.db.members, ask.text('vipId')));

/**
 * Both days are included, and an empty end leaves the scheme open without limit.
 */
const isOpen = ({ begin, end }: ClaimScheme) => begin <= day() && (!end || day() <= end);

/**
 * Claims at all stores count together: with times 3 and two claims by this member, 1 is left.
 */
const claimsLeft = ({ db }: Ask, scheme: ClaimScheme, member: string) =>
  scheme.times - db.pointsClaims.filter(({ schemeId, memberId }) => schemeId === scheme.id && memberId === member).length;

service(
  `${path}/query/schema/`,
  { form: 'microservice GET JSON', keys: 'receiveDepot vipId', whose: { path: 'member' } },
  (ask) => {
    const { id } = askedMember(ask);
    return ask.db.claimSchemes.filter(isOpen).map((scheme) => ({
      scheme_id: scheme.id,
      scheme_name: scheme.name,
      receive_point: scheme.points,
      receive_num: claimsLeft(ask, scheme, id),
      scheme_begdate: `${scheme.begin} 00:00:00`,
      scheme_enddate: scheme.end && `${scheme.end} 23:59:59`,
    }));
  },
);

service(
  `${path}/generate/`,
  {
    form: 'microservice JSON',
    keys: 'receiveDepot vipId scheme_id',
    whose: { path: 'member', scheme_id: 'anybody: all stores have the same schemes' },
  },
  (ask) => {
    const { db, text } = ask;
    const [member, storeId] = [askedMember(ask), text('receiveDepot')];
    const scheme = byId(db.claimSchemes, text('scheme_id'));
    // The scheme may have ended since the list was loaded.
    if (!scheme || !isOpen(scheme)) throw new Refusal('Bills:领取方案已结束');
    if (claimsLeft(ask, scheme, member.id) < 1) throw new Refusal('Bills:领取次数已用完');
    db.pointsClaims.push({ schemeId: scheme.id, memberId: member.id, storeId });
    changePoints(db, member, storeId, scheme.points, `积分领取：${scheme.name}`);
  },
);
