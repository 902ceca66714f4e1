import type { User } from '../../../clerks/tables/people';
import { tables } from '../../../server/database';
import { day } from '../../../server/days';

/** A message from a user to head office. */
export interface Feedback {
  id: string;
  userId: string;
  createdAt: string;
  /** Percent-encoded, as the calls send it. The comments below are stored in the same way. */
  text: string;
  labelId: string;
  /** `attachType` "0" picture, "1" video. */
  files: { attachUrl: string; attachType: string }[];
}

declare module '../../../server/database' {
  interface Database {
    feedback: Feedback[];
    feedbackLabels: { id: string; name: string }[];
  }
}

/** All users of head office read and answer feedback. */
export const answersFeedback = ({ type }: User) => type === '0';

const labelNames = ['系统问题', '商品质量', '物流配送', '活动建议', '其他'];

type Problem = [label: string, text: string, photos: number];

const problems: Problem[] = [
  ['系统问题', '结账时选了优惠券，金额要过几秒才更新，顾客等得有点急。', 1],
  ['商品质量', '这批羊绒衫有三件袖口起球，照片附上，能否安排退换？', 3],
  ['物流配送', '上周五申请的补货还没有到店，请帮忙查一下。', 0],
  ['活动建议', '会员日能不能提前一周通知？这样方便我们邀约老会员。', 0],
  ['其他', '店里的试衣间灯坏了两盏，报修后一直没有人来。', 2],
  ['系统问题', '盘点单保存以后找不到草稿。', 0],
  ['商品质量', '新到的大衣有一件扣子缝线松了，已经请顾客换了另一件。', 1],
  ['活动建议', '希望赠品能多一些尺寸小的款式，顾客更容易带走。', 1],
];

tables({
  feedbackLabels: () => labelNames.map((name, at) => ({ id: String(at + 1), name })),

  // The newest feedback comes first.
  feedback(db) {
    const staff = db.users.filter(({ type, enabled, hasLeft }) => type === '2' && enabled && !hasLeft);
    return Array.from({ length: 30 }, (_, at) => {
      const id = String(7501 + at);
      const [label, text, photos] = problems[at % problems.length]!;
      const files = Array.from({ length: photos }, (_photo, nth) => ({
        attachUrl: `DepotDisplay/Original/feedback-${id}-${nth}.svg`,
        attachType: '0',
      }));
      if (at % 8 === 4) files.push({ attachUrl: `Attachment/feedback-${id}.mp4`, attachType: '1' });
      return {
        id,
        // Every third feedback is by one of the demo logins.
        userId: staff[at % 3 ? at + 4 : (at / 3) % 2]!.id,
        createdAt: `${day(-1 - at * 2)} ${10 + (at % 8)}:20:00`,
        text: escape(text),
        labelId: String(labelNames.indexOf(label) + 1),
        files,
      };
    });
  },
});
