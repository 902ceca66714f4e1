/*
 * Defines posts and their types and fills both tables with sample data. Store staff get 64 short
 * posts that cycle through `stories`, and head office gets one article for each entry of
 * `articles`. Both sets are merged and sorted, newest first. Positions in the lists determine ids,
 * dates, pictures and pins, so moving an entry changes more than its place.
 */
import { clerkRole, managerRole } from '../../../clerks/tables/people';
import { tables } from '../../../server/database';
import { day } from '../../../server/days';
import { random } from '../../../server/random';

/** A photo or a video, with the fields that the app's editors send. */
export interface Attachment {
  url: string;
  /** "0" picture, "1" video. */
  media_type: string;
  /**
   * Counts from 0 in the sample posts; a video follows the photos.
   */
  order_index: number;
}

/** A post for all colleagues. */
export interface Post {
  id: string;
  userId: string;
  /**
   * Day and time as text of fixed width, so comparing the texts compares the times.
   */
  createdAt: string;
  title: string;
  /** The text as the user typed it; for an article, its summary. */
  text: string;
  /** The HTML of an article by head office, or "". */
  article: string;
  /** "0" with pictures, "1" article with a cover, "2" text alone. */
  layout: string;
  /**
   * True for head office's articles; posts saved by users get false.
   */
  official: boolean;
  /** "0": the post has no type. */
  typeId: string;
  files: Attachment[];
  /**
   * Empty for typed posts, which show their `files` instead.
   */
  cover: string;
  /**
   * Pinned posts lead the list, except when it is sorted by heat.
   */
  pinned: boolean;
}

/**
 * Adds the two tables to the shared `Database` type; the `tables` call below supplies their rows.
 */
declare module '../../../server/database' {
  interface Database {
    posts: Post[];
    postTypes: { id: string; name: string }[];
  }
}

/**
 * A type's id is its position plus 1, so inserting a name in the middle renumbers those after it.
 */
const typeNames = [
  '陈列分享',
  '销售技巧',
  '新品心得',
  '会员服务',
  '穿搭灵感',
  '面料知识',
  '门店故事',
  '活动反馈',
  '求助',
  '闲聊',
];

/**
 * `type` must be spelled as in `typeNames`. An unknown name would get index -1 and so id "0",
 * which means no type.
 */
type Story = [type: string, text: string];

const stories: Story[] = [
  ['陈列分享', '橱窗换成燕麦色和雾蓝，进店的顾客明显多了，大家可以试试把主推款放在视线高度。'],
  ['会员服务', '今天有位老会员带着女儿一起来，母女俩各选了一件羊绒衫。平时多记一点顾客的喜好，真的有用！'],
  ['销售技巧', '试穿时顺手递上一条围巾，连带率从1.6提到了2.1。'],
  ['求助', '顾客问真丝衬衫能不能机洗，大家一般怎么回答？'],
  ['新品心得', '新到的双面呢大衣比去年轻了将近三分之一，建议让顾客先上手掂一掂，再讲面料。'],
  ['穿搭灵感', '直筒裤配短外套，小个子顾客穿上很显高，附上今天的搭配。'],
  ['门店故事', '暴雨天店里没什么人，我们把会员一个个问候了一遍。傍晚雨停，来了六位取预留款的顾客，还加购了三件。'],
  [
    '面料知识',
    '整理了一份羊毛洗护要点：\n1. 冷水手洗，水温不超过30度\n2. 用中性洗涤剂，不要揉搓\n3. 用毛巾吸去水分，平铺晾干\n4. 收纳前一定要洗净并完全干透\n5. 放樟木条，不要直接接触衣物\n6. 穿一天歇一天，让纤维恢复弹性\n打印出来放在收银台，顾客都愿意拿一张。',
  ],
  ['活动反馈', '周年庆第一天完成目标的132%，帆布袋赠品很受欢迎，库存已经不多了。'],
  ['闲聊', '午休时间的阳光正好，给大家看看我们店门口的银杏。'],
  ['陈列分享', '中岛只留三个颜色，补货也省事多了。'],
  ['销售技巧', '顾客说“再看看”的时候，我会问一句“您更在意颜色还是版型？”，多半能继续聊下去。'],
  ['会员服务', '生日会员提前三天打电话，比当天发短信的到店率高很多。'],
  ['求助', '有没有店遇到扫码枪连不上的情况？重启过两次还是不行。'],
  ['新品心得', '雾蓝针织衫上身比挂着好看，一定要鼓励顾客试穿。'],
  ['穿搭灵感', '同一条半裙搭出通勤、周末、约会三套，发给会员以后当天就有两位来试。'],
  ['门店故事', '新同事第一周就开了大单，恭喜！'],
  ['面料知识', '天丝和莫代尔怎么分？摸起来更凉、更有垂感的一般是天丝。'],
  ['活动反馈', '穿搭课堂来了十二位会员，现场成交七单，下个月还想再办一次。'],
  ['闲聊', '今天步数两万三，有人比我多吗？'],
];

/**
 * The first two are pinned, and each later entry is dated nine days before the one above it.
 */
const articles = [
  ['新年陈列大赛开始报名', '各店以“团圆”为题布置橱窗，月底前在论坛上传照片，评出十佳门店。'],
  ['论坛发帖公约', '请勿发布顾客的姓名、电话和照片，互相尊重，友善讨论。'],
  ['本月优秀帖子', '感谢每一位分享的同事，入选的帖子将获得额外金币。'],
  ['春季新品培训安排', '培训分三场直播进行，错过的同事可以观看回放。'],
  ['会员日服务要点', '从邀约到回访，五个步骤让会员感受到用心。'],
  ['如何拍好一张陈列照片', '自然光、平视、留白，三个小技巧让照片更清楚。'],
] as const;

/**
 * The picture's number is the article's position, looked up by title, so titles must differ.
 */
const articleOf = (title: string, text: string) =>
  `<p>${text}</p><p><img src="/UploadFiles/DepotDisplay/450x600/article-${articles.findIndex(([one]) => one === title)}.svg"></p>
<p style="font-size:16px color:#2355cf">如有疑问，请在评论区留言。</p><table><tr><th>时间</th><th>安排</th></tr><tr><td>第一周</td><td>报名</td></tr><tr><td>第二周</td><td>交流</td></tr></table>`;

tables({
  postTypes: () => typeNames.map((name, at) => ({ id: String(at + 1), name })),

  // The newest post comes first.
  posts(db) {
    const chance = random('posts');
    // Only active users with a store role write posts. There must be at least two, since the posts
    // by position below use `staff[0]` and `staff[1]`.
    const staff = db.users.filter(({ type, enabled, hasLeft, roleIds }) => {
      const isOfStore = roleIds.includes(clerkRole) || roleIds.includes(managerRole);
      return type === '2' && enabled && !hasLeft && isOfStore;
    });
    const typed = Array.from({ length: 64 }, (_, at): Post => {
      const id = String(7101 + at);
      const [type, text] = stories[at % stories.length]!;
      // Questions for help and every fifth post have no photos; the post at 4 may have more than
      // the others.
      const photos = type === '求助' || at % 5 === 2 ? 0 : chance.between(1, at === 4 ? 9 : 4);
      const files = Array.from({ length: photos }, (_file, order_index) => ({
        url: `DepotDisplay/Original/post-${id}-${order_index}.svg`,
        media_type: '0',
        order_index,
      }));
      // Positions 5, 14, 23 and so on get a video. At 32 there are no photos, so the video stands
      // alone with index 0.
      if (at % 9 === 5) files.push({ url: `Attachment/post-${id}.mp4`, media_type: '1', order_index: photos });
      // Positions 1, 8 and 15 go to `staff[0]`, `staff[1]` and `staff[0]` again. Dates step back
      // 1.4 days per post: position 3 gives floor(4.2) = 4, so five days ago. The last ones are
      // older than 60 days, which makes the post list use its older picture format. Hours run from
      // 17 down to 10 and keep two digits.
      return {
        id,
        // Some of the newest posts are by the demo logins.
        userId: at % 7 === 1 ? staff[((at - 1) / 7) % 2]!.id : chance.pick(staff).id,
        createdAt: `${day(-1 - Math.floor(at * 1.4))} ${17 - (at % 8)}:${chance.between(10, 59)}:00`,
        title: '',
        text,
        article: '',
        layout: files.length ? '0' : '2',
        official: false,
        typeId: String(typeNames.indexOf(type) + 1),
        files,
        cover: '',
        pinned: false,
      };
    });
    const official = articles.map(([title, text], at): Post => ({
      id: String(7001 + at),
      userId: db.users.find(({ type }) => type === '0')!.id,
      createdAt: `${day(-3 - at * 9)} 10:00:00`,
      title,
      text,
      article: articleOf(title, text),
      layout: '1',
      official: true,
      typeId: '0',
      files: [],
      cover: `DepotDisplay/Original/article-${at}.svg`,
      pinned: at < 2,
    }));
    // The two sets overlap in time, so they need a common sort.
    return [...official, ...typed].sort((a, b) => b.createdAt.localeCompare(a.createdAt));
  },
});
