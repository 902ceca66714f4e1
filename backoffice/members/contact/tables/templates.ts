/*
 * Declares the table of message templates and fills it with starting data. The fill function reads
 * the users, gives every clerk a set of SMS texts, adds one shared WeChat set, and then appends
 * the company's texts for any contact.
 */
import { tables } from '../../../server/database';

/** A template for messages that clerks send often. */
interface MessageTemplate {
  id: string;
  /** "0" an SMS text by one clerk, for this clerk only; "1" a WeChat text and "2" a text for any contact, both for all clerks. */
  kind: string;
  userId: string;
  /**
   * Also serves as the group: templates with the same title are shown together.
   */
  title: string;
  text: string;
}

/**
 * Merges the table into the shared `Database` type, so that `db.messageTemplates` is typed
 * wherever the database is used.
 */
declare module '../../../server/database' {
  interface Database {
    messageTemplates: MessageTemplate[];
  }
}

const texts: Record<string, string> = {
  生日祝福: '亲爱的会员，祝您生日快乐！生日当月到店可享专属礼遇，期待您的光临。',
  新品到店: '您好，本季新品已到店，您的尺码已为您留好，欢迎随时来试穿。',
  活动邀约:
    '您好，本周六、周日店内举办会员专场，全场商品享双倍积分，诚邀您和家人一起前来。活动期间还有搭配师到店，为您一对一搭配整季造型，名额有限，回复本条信息即可预约。',
  售后回访: '您好，上次选购的衣服穿着还合适吗？洗护方面有任何问题都可以随时联系我。',
  节日问候: '节日将至，祝您和家人平安喜乐！',
};

const companyTexts: Record<string, string[]> = {
  生日祝福: [
    '您好，祝您生日快乐！这个月到店，为您准备了一份生日礼，还可享双倍积分。',
    '生日快乐！给您留了一条丝巾作礼物，方便的时候来店里坐坐。',
  ],
  新品到店: [
    '您好，本季新款大衣已经到店，您常穿的尺码我给您留了一件，哪天方便来试试？',
    '您上次看中的那款连衣裙补货了，需要帮您留着吗？',
  ],
  活动邀约: ['您好，本周六下午店里有会员搭配沙龙，搭配师会为每位到场的会员做一对一建议，给您留一个位子好吗？'],
  售后回访: [
    '您好，上次带走的羊绒衫穿着还舒服吗？洗护上有任何问题，随时找我。',
    '您好，您送来修改的裤子已经改好了，营业时间内随时可以来取。',
  ],
  节日问候: ['天气转凉了，出门记得添件外套。祝您和家人节日快乐！'],
};

tables({
  messageTemplates: (db) => {
    const clerks = db.users.filter(({ type }) => type === '2');
    // The last owner stands for all clerks together and holds the WeChat texts.
    const owners = [...clerks.map(({ id: userId }) => ({ kind: '0', userId })), { kind: '1', userId: '' }];
    const company = Object.entries(companyTexts).flatMap(([title, all]) =>
      all.map((text) => ({ kind: '2', userId: '', title, text })),
    );
    // Each owner has a block of ten ids, of which the five texts use the first five: the owner at
    // 3 gets 860031 to 860035. Blocks stay below 869001, where the company's texts begin, for up
    // to 900 owners.
    return [
      ...owners.flatMap((owner, at) =>
        Object.entries(texts).map(([title, text], nth) => ({ id: String(860001 + at * 10 + nth), ...owner, title, text })),
      ),
      ...company.map((one, nth) => ({ id: String(869001 + nth), ...one })),
    ];
  },
});
