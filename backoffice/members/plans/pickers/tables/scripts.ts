/*
 * Declares the tables for script types, scripts and favourites and fills them with starting data.
 * The types and their scripts both come from the nested `scripts` object, and each user starts
 * with one favourite.
 */
import { tables } from '../../../../server/database';

/** A question that customers ask, with a good answer. */
interface ServiceScript {
  id: string;
  typeId: string;
  question: string;
  answer: string;
}

declare module '../../../../server/database' {
  interface Database {
    scriptTypes: { id: string; name: string }[];
    serviceScripts: ServiceScript[];
    keptScripts: { userId: string; scriptId: string }[];
  }
}

/**
 * The order counts, as ids come from positions: the second question of the second type gets "202".
 * Inserting a type or question before others shifts their ids, and `keptScripts` refers to these.
 */
const scripts: Record<string, Record<string, string>> = {
  尺码与版型: {
    '这件会不会显胖？': '它是直身剪裁，肩线略往里收，上身很利落。您配一条高腰裤，比例会更好。',
    '我平时穿M，这款要选大一码吗？': '这款按标准码做，您平时的尺码就合适。里面想加一件毛衣的话，可以选大一码。',
    '裤长能改吗？': '可以免费改一次裤长，一般两天就能取。您先试一下，我来帮您量。',
  },
  面料与洗护: {
    '这个面料会起球吗？': '面料做过抗起球处理，日常穿着放心。洗的时候翻面放进洗衣袋就行。',
    '真丝难打理吧？': '用中性洗涤剂冷水轻揉，阴干后低温熨一下就好，比想象中省心。',
    '羊毛的会扎吗？': '用的是细支羊毛，贴身也不扎。您摸一下领口这里，特别软。',
  },
  价格与活动: {
    '能不能再便宜一点？': '现在已经是会员价了。您今天带走还能积双倍积分，下次可以直接抵现。',
    '过段时间会打折吗？': '这款是主推款，尺码不多，等到打折往往就没有您的码了。',
    '网上好像更便宜？': '我们线上线下同价，在店里买还能免费改衣、随时退换。',
  },
  搭配建议: {
    '这件外套里面配什么好？': '您上次买的那件衬衫正好，颜色是一个色系的，再系条丝巾就很完整。',
    '上班和周末都能穿吗？': '可以。上班配西裤，周末换牛仔裤和小白鞋，一件当两件穿。',
    '我衣柜里已经有很多黑色了。': '那试试这个燕麦色，和您的黑色都能搭，整个人会亮起来。',
  },
};

tables({
  scriptTypes: () => Object.keys(scripts).map((name, at) => ({ id: String(at + 1), name })),
  serviceScripts: (db) =>
    db.scriptTypes.flatMap(({ id, name }) =>
      Object.entries(scripts[name]!).map(([question, answer], at) => ({ id: `${id}0${at + 1}`, typeId: id, question, answer })),
    ),
  // "201" is the first question of the second type, so that one has to exist.
  keptScripts: (db) => db.users.map(({ id: userId }) => ({ userId, scriptId: '201' })),
});
