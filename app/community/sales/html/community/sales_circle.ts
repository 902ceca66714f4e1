import { $, definePage, type ServerRecord, VekApi, VekApiUI } from 'core';
import type { List } from 'kit';
import { circle, ofAll } from '../../_circle';

const { DEPARTID: depot_id } = VekApi.getLoginUser();

let type = '1';
let posts: List<ServerRecord> | undefined;

/** The shared daily reports of the user's region and of the whole country, to praise and to comment on. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    $('.tabs').createVekTab({
      borderBottom: true,
      tabs: [
        { name: '本区', attr: { type: 1 } },
        { name: '全国', attr: { type: 2 } },
      ],
      // A tap on the open tab loads it anew. The strip chooses its first tab before the list exists.
      onTabClick(tab) {
        type = tab.getAttribute('type')!;
        posts?.reload();
      },
    });
    posts = circle({
      service: ofAll,
      query: ({ page: pageindex, size: pagesize }) => ({ pageindex, pagesize, depot_id, type }),
      hasOpenBoxes: true,
    });
  },
});
