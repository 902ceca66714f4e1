/*
 * Lets clerks browse acquisition schemes, record that they shared one, and see how they rank by
 * what the schemes brought in. The ranking calls all go through listOf, which picks the schemes
 * and the clerks, has resultsOf compute the figures and ranked order them. The caller's own row is
 * then taken from that finished list, so its rank always refers to the full list and not to a
 * page.
 */
import { day } from '../../../server/days';
import { byId } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { Refusal, service, type Ask } from '../../../server/service';
import { ranked, resultsOf } from '../results';
import type { AcquisitionScheme } from '../tables/schemes';

const path = 'mira-service-bills/api/bills/vip/expand/coupon/app';

/**
 * The first and the last day both belong to the run. A scheme that hasn't begun yet gets the same
 * state 2 as one that is over.
 */
const isRunning = ({ begin, end }: AcquisitionScheme) => begin <= day() && day() <= end;

const schemeRow = (scheme: AcquisitionScheme) => ({
  scheme_id: scheme.id,
  scheme_name: scheme.name,
  scheme_begdate: scheme.begin,
  scheme_enddate: scheme.end,
  scheme_state: isRunning(scheme) ? 1 : 2,
  scheme_remark: scheme.remark,
  cover_img: scheme.cover,
  award_desc: encodeURIComponent(scheme.award),
});

/** The service's path continues with the store, the page and the page size. */
service(
  `${path}/query/page/`,
  { form: 'microservice GET', keys: ['pageIndex pageSize strsearch', 'depot_id pageIndex pageSize'], whose: { path: 'store' } },
  (ask) =>
    pageOf(
      ask,
      ask.db.acquisitionSchemes.filter(({ name }) => ask.matches(name)),
      schemeRow,
    ),
);

/**
 * Refuses instead of returning undefined, so callers can use the scheme without a check.
 */
function schemeOf({ db }: Ask, id: string): AcquisitionScheme {
  const scheme = byId(db.acquisitionSchemes, id);
  if (!scheme) throw new Refusal('没有找到该方案');
  return scheme;
}

service(
  `${path}/query/`,
  { form: 'microservice GET', keys: '', whose: { path: 'anybody: all stores have the same schemes' } },
  (ask) => schemeRow(schemeOf(ask, ask.path[0] ?? '')),
);

service(
  `${path}/save/share/wechat`,
  {
    form: 'microservice',
    keys: 'clerk_id department_id scheme_id',
    whose: { scheme_id: 'anybody: all stores have the same schemes' },
  },
  (ask) => {
    const { db, user, text } = ask;
    const { id: schemeId } = schemeOf(ask, text('scheme_id'));
    // Clerks can record shares only in their own name, since the visitors of a share later count
    // for its clerk as bringNewNum.
    if (text('clerk_id') !== user.id) throw new Refusal('没有权限');
    // A new share starts with no visitors and so adds nothing to the ranking yet.
    db.schemeShares.push({ schemeId, clerkId: user.id, storeId: text('department_id'), sharedOn: day(), visitors: 0 });
  },
);

/**
 * Clerks who have left drop out of the ranking, and the others move up.
 */
const clerksOf = ({ db, store }: Ask, isNational: boolean) =>
  db.users.filter(({ type, storeId, hasLeft }) => type === '2' && !hasLeft && (isNational || storeId === store?.id));

function listOf(ask: Ask, isNational: boolean) {
  // Without a schemeId all schemes count together, while an unknown one is refused.
  const schemes = ask.text('schemeId') ? [schemeOf(ask, ask.text('schemeId'))] : ask.db.acquisitionSchemes;
  return ranked(ask, resultsOf(ask, schemes, clerksOf(ask, isNational)), ask.text('type'));
}

/**
 * Gives undefined when the caller isn't among the ranked clerks, for example a user of another
 * type. Callers have to allow for that.
 */
const ownAmong = (rows: ReturnType<typeof listOf>, { user }: Ask) => rows.find(({ clerkId }) => clerkId === user.id);

const ofScheme = { schemeId: 'anybody: all stores have the same schemes' } as const;
const keys = 'depotId schemeId userId startTime endTime type orderType';

/** Only the caller's own rank. */
service(`${path}/query/analysis/rank/depot`, { form: 'microservice', keys, whose: ofScheme }, (ask) => ({
  ...ownAmong(listOf(ask, false), ask),
  rankIdCountry: ownAmong(listOf(ask, true), ask)?.rankId,
}));

for (const scope of ['depot', 'country', 'all']) {
  const description = { form: 'microservice', keys: `pageIndex pageSize ${keys}`, whose: ofScheme } as const;
  service(`${path}/page/query/analysis/rank/${scope}`, description, (ask) => {
    const rows = listOf(ask, scope === 'country');
    // The summary is looked up in all rows, so a clerk in 30th place sees the own result beside
    // the first page too. It is null for a caller without a rank.
    return { ...ask.page(rows), summary: ownAmong(rows, ask) ?? null };
  });
}
