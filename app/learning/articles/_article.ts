// An article or notice with its files, the number of its readers, and a button to claim gold for reading it. The page needs a
// `<div class="record"></div>`, and its style sheet imports `_article.css`.
import { $, Brel, definePage, type RequestResult, type ServerRecord, Vek, VekApiUI } from 'core';
import {
  covered,
  dayOf,
  flag,
  keepOpen,
  number,
  oneAtATime,
  oneOrMany,
  record,
  recordOf,
  request,
  richText,
  text,
  worded,
} from 'kit';
import { drawFiles } from '../shared/files';
import { confidentialPictures } from '../shared/confidentialPictures';
import templates from './_article.html';

$(document.body).append(templates);

const { new_id = '' } = device.page.params;
const about = { ref_id: new_id, type: '2' };
const service = 'com.kelo.app.brelservice.fashion.VQQueryFashionInfoContentService';
const claimedBefore = '已领取过奖励，无法再次领取';

interface ArticleOptions {
  /** The label for the number of readers. */
  readers?: string;
  showsShares?: boolean;
  /** Whether the page has the button to claim gold. It shows only for articles that bring any. */
  hasReward?: boolean;
  loaded: (article: ServerRecord) => void;
}

let isNoted = false;

/** Notes the user as a reader first, so that the number of readers includes her. */
async function load(): Promise<RequestResult> {
  isNoted ||= Boolean((await Brel.common.addLog({ ...about, log_type: '0' }))?.success);
  const summary = await Brel.common.getSummary(about);
  if (!summary) return { success: false, msg: '查询详细内容失败', data: undefined };
  const result = await request(worded(service, '查询详细内容失败'), { new_id });
  const article = result.success && recordOf(result.data);
  if (!article) return result;
  const [counts] = oneOrMany(summary.data);
  const count = (name: string) => (summary.success ? number(counts, name) : '-');
  const isClaimable = flag(result, 'rewardFlag');
  return { ...result, data: { ...article, isClaimable, readers: count('read_num'), sharers: count('share_users') } };
}

function showClaimed(): void {
  $('[tap="getArticleLearReward"]').prop('disabled', true).find('span').text('已领取金币');
}

export function showArticle({ readers = '阅读人数', showsShares, hasReward = true, loaded }: ArticleOptions): void {
  definePage({
    getArticleLearReward: oneAtATime(async () => {
      const claim = { ref_id: new_id, type: '1006', sub_type: '10060001' };
      const { success, msg } = await covered(keepOpen(() => Brel.getGoldreward(claim, () => {})));
      const isRepeated = !success && msg.includes(claimedBefore);
      if (success || isRepeated) showClaimed();
      if (!success) void VekApiUI.showToast(isRepeated ? claimedBefore : msg || '领取金币失败');
    }),

    getCustomPhotoBrowserSettings: confidentialPictures,
  });

  record({
    service: load,
    empty: '文章无详细内容',
    fields: (article) => ({
      date: dayOf(text(article, 'crDate')),
      body: richText(text(article, 'newContent'), 'uri'),
      reads: `${readers}(${article.readers})`,
      shares: showsShares && `分享人数(${article.sharers})`,
      hasReward: hasReward && number(article, 'rewardGoldNum') > 0,
      reward: '领取金币',
    }),
    loaded(article) {
      if (!article.isClaimable) showClaimed();
      drawFiles('.files', Vek.getVal(article, 'attachList', '1'));
      if (flag(article, 'secret')) {
        Brel.getWaterMark('.record');
        $('.rich video').attr('controlslist', 'nodownload');
      }
      if (!flag(article, 'shareable')) void VekApiUI.callFunction(device.page.window, '', 'setRightBtnEmpty');
      loaded(article);
    },
  });
}
