/*
 * Shows the article of one activity with its comments and its counts of readers and praises.
 * Opening registers the reader and then loads the article; the first load creates the comment
 * panel. The panel's callback delivers the summary that `showCounts` writes. A pull or a praise
 * refreshes the panel, which brings new counts the same way.
 */
import { $, Brel, definePage, VekApiUI } from 'core';
import { onPull, record, richText, save, text, worded } from 'kit';
import { commentPanel, type CommentPanel } from '../../../shared/commentPanel';
import { praising, type Summary } from '../../../shared/talk';
import { timeOf } from '../../_times';

const { activity_id = '' } = device.page.params;
const target = { type: '0', ref_id: activity_id };

let panel: CommentPanel | undefined;
let summary: Summary | undefined;

/** An article about an activity that the company holds for its stores. */
export const page = definePage({
  async ready() {
    VekApiUI.initLayout();
    // The number of readers is to include this reader.
    await Brel.activity.addRead({ ref_id: activity_id });
    const activity = record({
      service: worded('MiraBrelService.activity.QueryActivityDetailService', '查询详细内容失败'),
      query: { id: activity_id },
      empty: '文章无详细内容',
      fields: (found) => ({
        published: timeOf(text(found, 'create_date')),
        body: richText(text(found, 'content'), 'uri'),
      }),
      loaded() {
        page.showCounts();
        // `??=` creates the panel on the first load only, so a reload after a pull doesn't add a
        // second one.
        panel ??= commentPanel(target, (counted) => {
          summary = counted;
          page.showCounts();
        });
      },
    });
    onPull(() => {
      void activity.reload();
      panel?.refresh();
    });
  },

  showCounts() {
    // The article may load before the panel has reported, and then there is nothing to write yet.
    if (!summary) return;
    $('.counts').removeClass('dn');
    $('.reads').text(`阅读人数 ${summary.read_users}`);
    const isPraised = summary.is_praised === '1';
    $('.counts .act')
      .attr('class', `act ${isPraised ? 'icon-like-on active' : 'icon-like'}`)
      .text(summary.praise_users);
  },

  async praise() {
    await save(praising(target));
    panel!.refresh();
  },
});
