import type { Fill } from '.';

/** A text that clerks send again and again. */
export interface MessageTemplate {
  id: string;
  /** "0" for SMS, written by the clerk who uses it; "1" for WeChat, the same for all. */
  kind: string;
  userId: string;
  title: string;
  text: string;
}

export interface Templates {
  messageTemplates: MessageTemplate[];
}

const texts: Record<string, string> = {
  生日祝福: '亲爱的会员，祝您生日快乐！生日当月到店可享专属礼遇，期待您的光临。',
  新品到店: '您好，本季新品已到店，您的尺码已为您留好，欢迎随时来试穿。',
  活动邀约: '您好，本周六、周日店内举办会员专场，全场商品享双倍积分，诚邀您和家人一起前来。活动期间还有搭配师到店，为您一对一搭配整季造型，名额有限，回复本条信息即可预约。',
  售后回访: '您好，上次选购的衣服穿着还合适吗？洗护方面有任何问题都可以随时联系我。',
  节日问候: '节日将至，祝您和家人平安喜乐！',
};

export const templates: Fill<Templates> = {
  messageTemplates: (db) => {
    const clerks = db.users.filter(({ type }) => type === '2');
    const owners = [...clerks.map(({ id: userId }) => ({ kind: '0', userId })), { kind: '1', userId: '' }];
    return owners.flatMap((owner, at) =>
      Object.entries(texts).map(([title, text], nth) => ({ id: String(860001 + at * 10 + nth), ...owner, title, text })));
  },
};
