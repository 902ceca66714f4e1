import { tables } from '../../../server/database';
import { day } from '../../../server/days';
import { random } from '../../../server/random';

/** A type of tag that a brand company uses for its members. */
export interface TagType {
  code: string;
  name: string;
  brandCompanyId: string;
  /** The code of the group or the type to which this type belongs. */
  parentCode: string;
  /** The input: 1 a line, 2 several lines, 3 one choice, 4 several choices, 5 a date, 6 a number, 7 a box to tick. */
  kind: number;
  options: string[];
  /** A member who has a value of this type must keep at least one. */
  required: boolean;
  active: boolean;
}

/** A value of a tag type for a member. A type with several choices can have several values. */
interface MemberTag {
  memberId: string;
  typeCode: string;
  value: string;
}

declare module '../../../server/database' {
  interface Database {
    tagGroups: { code: string; name: string }[];
    tagTypes: TagType[];
    memberTags: MemberTag[];
  }
}

type Row = [parentCode: string, brandCompanyId: string, name: string, kind: number, options?: string, more?: Partial<TagType>];

const types: Row[] = [
  ['G01', '41', '穿衣风格', 3, '通勤 休闲 法式 简约 复古'],
  ['G01', '41', '偏好颜色', 4, '黑白灰 大地色 蓝色系 亮色'],
  ['G01', '41', '常穿尺码', 3, 'S M L XL', { required: true }],
  ['G02', '41', '到店时间', 4, '工作日中午 工作日晚上 周末'],
  ['G01', '42', '偏好面料', 4, '纯棉 羊毛 真丝 亚麻'],
  ['G02', '42', '购物习惯', 3, '只买新品 等待折扣 成套购买'],
  ['G02', '41', '单次预算', 6],
  ['T07', '41', '预算说明', 1],
  ['G03', '41', '常聊话题', 7],
  ['G03', '41', '服务备忘', 2],
  ['G03', '41', '特别的日子', 5],
  ['G03', '41', '旧版生日', 5, '', { active: false }],
];

tables({
  tagGroups: () => [
    { code: 'G01', name: '穿着' },
    { code: 'G02', name: '购物' },
    { code: 'G03', name: '生活' },
  ],

  tagTypes: () =>
    types.map(([parentCode, brandCompanyId, name, kind, options, more], at) => ({
      code: `T${String(at + 1).padStart(2, '0')}`,
      name,
      brandCompanyId,
      parentCode,
      kind,
      options: options ? options.split(' ') : [],
      required: false,
      active: true,
      ...more,
    })),

  // Members who have bought something have some tags, and members who buy often have most.
  memberTags(db) {
    const chance = random('memberTags');
    const choices = db.tagTypes.filter(({ options }) => options.length);
    const facts = { 单次预算: '1500', 常聊话题: '旅行', 特别的日子: day(40).slice(5) };
    return db.members
      .filter(({ f }) => f > 0)
      .flatMap(({ id: memberId, f }) => [
        ...choices
          .filter(() => f >= 3 || chance.chance(0.4))
          .map(({ code, options }) => ({ memberId, typeCode: code, value: chance.pick(options) })),
        ...(f < 5
          ? []
          : Object.entries(facts).map(([name, value]) => ({
              memberId,
              typeCode: db.tagTypes.find((type) => type.name === name)!.code,
              value,
            }))),
      ]);
  },
});
