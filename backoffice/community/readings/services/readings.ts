/*
 * Shows clerks what became of the photo shows they sent: which ones they shared, who opened each,
 * and when one reader did so. Shares come from the photo show log, readings from readsOf, and
 * readersOf groups the latter by reader. The services call clerkOf for the clerk's id, so a
 * request for somebody else's records is refused.
 */
import { byId, groupBy } from '../../../server/lookup';
import { pageOf } from '../../../server/paging';
import { type Ask, Refusal, service } from '../../../server/service';
import { readsOf, sharesOf } from '../shares';
import { keysOf } from '../../whose';

const topic = 'keloBrelService.service.shareRecord';

/** Clerks see only who has read what they have sent themselves. */
function clerkOf({ text, user }: Ask): string {
  if (text('clerk_id') !== user.id) throw new Refusal('只能查看自己的分享记录');
  return user.id;
}

/** The readings of each reader. The reader who read last comes first. */
const readersOf = ({ db }: Ask, contentId: string, clerkId: string) => [
  ...groupBy(readsOf(db, contentId, clerkId), ({ openId }) => openId).values(),
];

service(
  `${topic}.QueryInfoShareListByContentService`,
  { form: 'invoke', keys: 'pageindex pagesize depot_id query_search beg_date end_date clerk_id' },
  (ask) => {
    const { db } = ask;
    const clerkId = clerkOf(ask);
    // A show sent several times appears once, with its last time. Sorting the oldest first makes a
    // later entry overwrite an earlier one in the map: shares at 09:40 and 10:15 leave 10:15.
    const latest = new Map(
      sharesOf(db, clerkId)
        .filter(({ at }) => ask.during(at))
        .sort((a, b) => a.at.localeCompare(b.at))
        .map(({ photoShowId, at }) => [photoShowId, at]),
    );
    // The map keeps a show at the place of its first share, so the list needs sorting again by the
    // last one. Deleted shows are left out.
    const contents = [...latest]
      .flatMap(([id, at]) => {
        const show = byId(db.photoShows, id);
        return show && ask.matches(show.text) ? [{ show, at }] : [];
      })
      .sort((a, b) => b.at.localeCompare(a.at));
    // read_num counts readers, not openings: one person who opened the show three times counts
    // once.
    return pageOf(ask, contents, ({ show, at }) => ({
      content_id: show.id,
      content_type: '0',
      photoshow_id: show.id,
      clerk_id: clerkId,
      content: show.text,
      img_url: show.photos[0] ?? '',
      share_date: at,
      read_num: readersOf(ask, show.id, clerkId).length,
    }));
  },
);

service(
  `${topic}.QueryInfoShareReadPeopleListService`,
  { form: 'invoke', ...keysOf('pageindex pagesize depot_id content_id clerk_id query_search') },
  (ask) => {
    const { db, text, user } = ask;
    // Readings arrive with the latest first, so reads[0] holds the reader's last visit and the
    // number of readings gives times. Strangers have an empty memberId and end up without a
    // member.
    const people = readersOf(ask, text('content_id'), clerkOf(ask))
      .map((reads) => ({ ...reads[0]!, times: reads.length, member: byId(db.members, reads[0]!.memberId) }))
      .filter(({ nickname, member }) => ask.matches(nickname, member?.mobile));
    // CONCERN is "0" if the user follows the member, "-1" if not, and empty for a stranger.
    return pageOf(ask, people, ({ openId, nickname, at, times, member }) => ({
      OPEN_ID: openId,
      NICK_NAME: nickname,
      VIP_ID: member?.id ?? '',
      VIP_PHOTO: member?.photo ?? '',
      VIP_SEX: member?.sex ?? '',
      VIPTYPE_NAME: byId(db.cardTypes, member?.cardTypeId ?? '')?.name ?? '',
      CONCERN: member ? (member.followerIds.includes(user.id) ? '0' : '-1') : '',
      READ_NUM: times,
      READ_DATE: at,
    }));
  },
);

service(
  `${topic}.QueryInfoShareReadPeopleItemHistoryService`,
  { form: 'invoke', ...keysOf('content_id clerk_id open_id') },
  (ask) =>
    readsOf(ask.db, ask.text('content_id'), clerkOf(ask))
      .filter(({ openId }) => openId === ask.text('open_id'))
      .map(({ at }) => ({ READ_DATE: at })),
);
