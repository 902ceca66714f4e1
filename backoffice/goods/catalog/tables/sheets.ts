import { tables } from '../../../server/database';
import { random } from '../../../server/random';

/** Head office's information for the staff about a style; `id` is the style's id. */
interface StyleSheet {
  id: string;
  /** The text has line breaks. */
  process: string;
  washing: string;
  origin: string;
  /** HTML. */
  sellingPoints: string;
  /** A web address or markup; empty for most. */
  video: string;
}

declare module '../../../server/database' {
  interface Database {
    styleSheets: StyleSheet[];
  }
}

const processes = [
  '立体剪裁，肩线自然\r\n内里包边，不磨皮肤',
  '成衣水洗，手感柔软\r\n双针明线，不易变形',
  '预缩处理\r\n同色纽扣，手工锁眼',
];
const washings = ['30℃以下轻柔机洗，不可漂白，悬挂晾干', '建议干洗，低温熨烫，避免暴晒', '冷水手洗，深浅色分开，平铺晾干'];
const occasions = ['通勤、约会都合适', '周末出游的轻松之选', '一件就能撑起整套造型'];

tables({
  styleSheets(db) {
    const chance = random('styleSheets');
    return db.styles.map(({ id, description }, at) => ({
      id,
      process: chance.pick(processes),
      washing: chance.pick(washings),
      origin: chance.pick(['浙江杭州', '江苏苏州', '广东深圳']),
      sellingPoints: `${description}<p><b>推荐话术：</b>${chance.pick(occasions)}，建议请顾客上身试一试。</p>`,
      video: at % 4 === 0 ? `<video video-url="${id}.mp4" src="/UploadFiles/Attachment/${id}.mp4"></video>` : '',
    }));
  },
});
