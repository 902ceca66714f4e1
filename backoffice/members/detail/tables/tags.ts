/*
 * Declares the tables of tag types and member tags and fills them with generated rows. The tags
 * draw on db.members and db.tagTypes, so both must be available first.
 */
import { tables } from '../../../server/database';
import { random } from '../../../server/random';

/** A kind of tag that a brand company keeps about its members. */
export interface TagType {
  code: string;
  name: string;
  brandCompanyId: string;
  options: string[];
}

export interface MemberTag {
  memberId: string;
  typeCode: string;
  value: string;
}

declare module '../../../server/database' {
  interface Database {
    tagTypes: TagType[];
    memberTags: MemberTag[];
  }
}

/**
 * Codes come from the position, so the third entry is T03. Inserting an entry in the middle shifts
 * the codes after it.
 */
const types = [
  ['41', '穿衣风格', '通勤 休闲 法式 简约 复古'],
  ['41', '偏好颜色', '黑白灰 大地色 蓝色系 亮色'],
  ['41', '常穿尺码', 'S M L XL'],
  ['41', '到店时间', '工作日中午 工作日晚上 周末'],
  ['42', '偏好面料', '纯棉 羊毛 真丝 亚麻'],
  ['42', '购物习惯', '只买新品 等待折扣 成套购买'],
] as const;

tables({
  tagTypes: () =>
    types.map(([brandCompanyId, name, options], at) => ({
      code: `T0${at + 1}`,
      name,
      brandCompanyId,
      options: options.split(' '),
    })),

  // Clerks know something of those who have bought.
  memberTags(db) {
    // Members with f of 3 or more get every tag type; for the others with f above 0, each type is
    // drawn separately.
    const chance = random('memberTags');
    return db.members
      .filter(({ f }) => f > 0)
      .flatMap(({ id: memberId, f }) =>
        db.tagTypes
          .filter(() => f >= 3 || chance.chance(0.4))
          .map(({ code, options }) => ({ memberId, typeCode: code, value: chance.pick(options) })),
      );
  },
});
