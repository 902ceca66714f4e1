import type { Random } from '../../server/random';

/** What clerks learn about a member besides her card data. A new member has none of it. Codes are those of the dictionaries. */
export interface Profile {
  nation: string;
  /** A city's name. */
  residentCity: string;
  /** "1" married with children, "2" married, "3" single, "4" other. */
  marriage: string;
  academicCode: string;
  memorialDayCode: string;
  firstContactTypeCode: string;
  firstContactDate: string;
  firstContactTime: string;
  onlineId: string;
  refusesSms: boolean;
  refusesSalesSms: boolean;
  refusesCodeSms: boolean;
  /** Texts by the names of the server's columns. */
  descriptions: Record<string, string>;
  /** Ids of sizes by the names of the server's columns. */
  sizeIds: Record<string, string>;
  hobbyCodes: string[];
  likedBrandCodes: string[];
  needCodes: string[];
  priceFocusCode: string;
  interactCode: string;
  likedStar: string;
  topics: string;
  taboos: string;
  workLife: string;
  buyingHabits: string;
}

const looks = ['暖色调；浅肤色', '冷色调；浅肤色', '暖色调；深肤色；适合大地色'];
const figures = ['肩宽适中，腰线偏高', '梨形身材，喜欢遮住胯部', '身材高挑，裤长常需加长', '上身偏瘦，适合有廓形的款式'];
const topics = ['孩子的学习', '旅行见闻', '健身', '最近的展览'];

/** The profile of a demo member whom a clerk has asked about herself. */
export function createProfile(chance: Random, city: string): Partial<Profile> {
  const code = (last: number) => String(chance.between(1, last));
  return {
    nation: chance.chance(0.92) ? '汉族' : chance.pick(['回族', '满族', '土家族']),
    residentCity: city,
    marriage: code(4),
    academicCode: code(5),
    firstContactTypeCode: code(3),
    firstContactDate: code(3),
    firstContactTime: code(4),
    refusesSalesSms: chance.chance(0.2),
    descriptions: { vip_colourtype: chance.pick(looks), vip_bodytype: chance.pick(figures) },
    sizeIds: { vip_topsize: '03', vip_shoesize: String(chance.between(35, 40)) },
    hobbyCodes: [...new Set([code(8), code(8)])],
    likedBrandCodes: [code(4)],
    needCodes: [code(4)],
    priceFocusCode: code(3),
    interactCode: code(3),
    topics: chance.pick(topics),
    buyingHabits: chance.pick(['喜欢成套购买', '先看面料再看款式', '常陪朋友一起来', '只在换季时添置']),
  };
}
