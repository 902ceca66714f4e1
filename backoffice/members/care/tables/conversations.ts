import { tables } from '../../../server/database';
import { timeText } from '../../../server/days';
import { random } from '../../../server/random';

/** A conversation is all messages between a clerk and a member. */
export interface ChatMessage {
  id: string;
  clerkId: string;
  memberId: string;
  fromMember: boolean;
  /** "0" a text, "1" a photo. */
  kind: string;
  /** The text, or the path under which the photo is kept. */
  content: string;
  createdAt: string;
  /** By the one who got it. */
  read: boolean;
}

declare module '../../../server/database' {
  interface Database {
    /** The oldest first. */
    chatMessages: ChatMessage[];
  }
}

/** What is said; the clerk begins, and they take turns. */
const talks = [
  ['您好，上次的大衣穿着还合身吗？', '很合身，谢谢！就是袖子稍微长了一点', '没关系，带过来我帮您免费改短', '好的，周末过去'],
  [
    '本季新品到了，给您留了常穿的尺码',
    '有照片吗？',
    '[photo]',
    '这件好看，有黑色吗？',
    '黑色还有一件，先帮您留着',
    '太好了，明天下班来试',
  ],
  ['祝您生日快乐！本月到店有一份小礼物', '谢谢你还记得[呲牙]'],
  ['您好，您送来修改的裤子已经改好了', '几点关门？', '晚上十点，您随时过来', '好，我八点左右到', '等您', '路上堵车，可能晚一点'],
];

const before = (minutes: number) => new Date(Date.now() - minutes * 60_000);
const isNight = (time: Date) => time.getHours() < 10 || time.getHours() >= 22;

tables({
  chatMessages(db) {
    const chance = random('chatMessages');
    const clerks = db.users.filter(({ type, hasLeft }) => type === '2' && !hasLeft);
    const messages: Omit<ChatMessage, 'id'>[] = [];

    clerks.forEach(({ id: clerkId }, nth) => {
      // The two who sign in have more to answer.
      const own = db.members.filter((member) => member.clerkId === clerkId && member.openId).slice(0, nth < 2 ? 6 : 1);
      own.forEach(({ id: memberId }, at) => {
        // One talk is so long that it doesn't come at once.
        const rounds = nth < 2 && at === 1 ? 9 : 1;
        const texts = Array.from({ length: rounds }, (_, round) => talks[(nth + at + round) % talks.length]!).flat();
        const photo = chance.pick(db.styleColors).picture;
        let minutesAgo = 3 + at * at * 900 + chance.between(0, 40);
        texts
          .map((content, turn) => ({ content, turn }))
          .reverse()
          .forEach(({ content, turn }) => {
            const isPhoto = content === '[photo]';
            // The shop sleeps at night. Only the latest talk goes on at any hour.
            if (at && isNight(before(minutesAgo))) minutesAgo += 12 * 60;
            messages.push({
              clerkId,
              memberId,
              fromMember: turn % 2 === 1,
              kind: isPhoto ? '1' : '0',
              content: isPhoto ? photo : content,
              createdAt: timeText(before(minutesAgo)),
              read: turn < texts.length - 1 || at > 2,
            });
            minutesAgo += chance.between(1, rounds > 1 ? 400 : 30);
          });
      });
    });
    return messages
      .sort((a, b) => a.createdAt.localeCompare(b.createdAt))
      .map((message, at) => ({ id: String(760001 + at), ...message }));
  },
});
