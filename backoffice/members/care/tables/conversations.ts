import { tables } from '../../../server/database';
import { timeText } from '../../../server/days';
import { random } from '../../../server/random';

/** A message between a clerk and a member. All messages between the two are one conversation. */
export interface ChatMessage {
  id: string;
  clerkId: string;
  memberId: string;
  fromMember: boolean;
  /** "0" a text, "1" a photo. */
  kind: string;
  /** The text, or the path of the stored photo. */
  content: string;
  createdAt: string;
  /** True when the receiver has read the message. */
  read: boolean;
}

declare module '../../../server/database' {
  interface Database {
    /** The oldest message comes first. */
    chatMessages: ChatMessage[];
  }
}

/** Demo conversations. The clerk begins, then member and clerk take turns. */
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
      // The demo clerk and her manager have more conversations than the others.
      const own = db.members.filter((member) => member.clerkId === clerkId && member.openId).slice(0, nth < 2 ? 6 : 1);
      own.forEach(({ id: memberId }, at) => {
        // One conversation is so long that the page has to load it in parts.
        const rounds = nth < 2 && at === 1 ? 9 : 1;
        const texts = Array.from({ length: rounds }, (_, round) => talks[(nth + at + round) % talks.length]!).flat();
        const photo = chance.pick(db.styleColors).picture;
        let minutesAgo = 3 + at * at * 900 + chance.between(0, 40);
        texts
          .map((content, turn) => ({ content, turn }))
          .reverse()
          .forEach(({ content, turn }) => {
            const isPhoto = content === '[photo]';
            // At night nobody writes, except in the latest conversation, which always goes on until now.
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
