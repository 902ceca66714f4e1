import { $, definePage, Vek, VekApi, VekApiUI, type ServerRecord } from 'core';
import { notices } from './_notices';
import { drawPart } from './_parts';

const interval = 8000;
const read = (record: unknown, name: string) => Vek.getVal(record, name, '1') ?? '';
const open = (name: string, title: string, content: string, params: ServerRecord) =>
  VekApiUI.openWindow('base', name, { title, content, ...params });

/** What a picture stands for, by its type. A live stream opens nothing. */
const targets: Record<string, (id: string) => unknown> = {
  0: (activity_id) => open('activityInfo', '活动详情', 'html/activity/info', { activity_id }),
  1: (comp_act_id) => open('activity_pk_info', 'PK活动详情', 'html/activity/pk_info', { comp_act_id }),
  2: (path_id) => open('growth_path_info', '成长路径', 'html/growth_path/info', { path_id, rightBtnText: '更多' }),
  3: openKnowledge,
  4: (post_id) => open('forum_post_info', '帖子详情', 'html/forum/info', { post_id }),
  6: (newId) => notices.openNotice({ newId, newTitle: '公司公告' }),
};

async function openKnowledge(info_id: string): Promise<void> {
  const { data } = await VekApi.invoke('MiraBrelService.clerk.material.QueryClerkMaterialStoreService', {
    userId: VekApi.getLoginUser().USERID, group_id: '', search_key: '', info_id,
  });
  const item = Vek.getJson(read(Vek.getJson(data)[0], 'INFO_LISTS'))[0];
  if (!read(item, 'info_id') || !read(item, 'group_id')) return void VekApiUI.showToast('获取知识信息失败');
  open('task_info_details', '知识详情', 'html/study/task_info_details', {
    info_id: read(item, 'info_id'),
    group_id: read(item, 'group_id'),
    group_name: read(item, 'group_name'),
    is_set_top: read(item, 'is_set_top'),
    record_id: read(item, 'last_record_id'),
    state: read(item, 'store_state'),
    max_rate: read(item, 'achieve_accuracy'),
    learn_type: '1',
    path_id: '',
  });
}

const count = () => $('[part="slides"] > div').length;
const track = () => $('[part="slides"]')[0]!;
const current = () => Math.round(track().scrollLeft / track().clientWidth) || 0;
const show = (index: number) => track().scrollTo({ left: index * track().clientWidth, behavior: 'smooth' });
const mark = () => void $('[part="dots"] > i').removeClass('active').eq(current()).addClass('active');
let timer = 0;

/** What the company wants to be seen: pictures that move on by themselves, and follow finger and dots too. */
export const slides = definePage({
  async loadSlides() {
    const { DEPARTID: depotId } = VekApi.getLoginUser();
    const { success, data, msg } = await VekApi.microservice('mira-service-mobile/api/mobile/carousel/query/carousel', { depotId });
    if (success) {
      const rows: ServerRecord[] = [data].flat().filter((row) => read(row, 'REF_ID'));
      drawPart('slides', rows, (row) => ({ kind: String(read(row, 'type')) === '4' ? 'attachment' : read(row, 'IMG_TYPE') }));
      drawPart('dots', rows.length > 1 ? rows : []);
      track().scrollLeft = 0;
      mark();
      track().onscroll = mark;
      timer ||= window.setInterval(() => show((current() + 1) % count()), interval);
    } else {
      void VekApiUI.showToast(msg);
    }
    $('.slides').toggleClass('dn', !count());
  },

  showSlide(_: unknown, dot: HTMLElement) {
    show($(dot).index());
  },

  openSlide(row: ServerRecord) {
    void targets[String(read(row, 'type'))]?.(String(read(row, 'REF_ID')));
  },
});
