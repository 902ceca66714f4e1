import type { Random } from '../server/random';

const surnames = [
  ...'王李张刘陈杨黄赵吴周徐孙马朱胡郭何林高罗郑梁谢宋唐许韩冯邓曹彭曾肖田董潘袁蔡蒋余于杜叶程魏苏吕丁沈任姚卢傅钟姜崔谭廖范汪陆金石戴贾韦夏邱方侯邹熊孟秦白江阎薛尹段雷黎史龙陶贺顾毛郝龚邵',
];

const female =
  '静怡 晓雯 雨桐 佳慧 思琪 梦婷 雅琴 丽娜 欣妍 芷若 婉清 诗涵 嘉怡 美玲 秀英 文静 依琳 可馨 语嫣 晨曦 淑芬 玉兰 海燕 春梅 慧敏 颖 倩 蕾 洁 婷 雪 敏 琳 璐 莹 薇 悦 岚 瑶 萍'.split(
    ' ',
  );
const male =
  '子轩 浩然 俊杰 志强 建国 宇航 明辉 文博 嘉豪 天佑 立新 海涛 国庆 永康 思远 晓东 家伟 振华 一鸣 瑞 磊 鹏 涛 勇 军 斌 峰 超 杰 凯 毅 晨 波 辉 刚 健 阳 旭 翔 睿'.split(
    ' ',
  );

/** A demo name; `sex` is "1" for a man, "2" for a woman. */
export const personName = (random: Random, sex: string) => random.pick(surnames) + random.pick(sex === '1' ? male : female);

/** A mobile number of eleven digits, different for every `serial`. */
export const mobileNumber = (random: Random, serial: number) =>
  `1${random.pick(['35', '36', '37', '38', '39', '50', '58', '86', '88'])}${String(10000000 + ((serial * 7919) % 89999999))}`;
