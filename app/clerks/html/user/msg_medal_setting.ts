import { $, definePage, VekApiUI } from 'core';
import { draw } from 'kit';

type Medal = ReturnType<typeof medal>;

/** `flag` is 0 for a medal that the user has, and 1 for one that she hasn't. */
const medal = (stem: string, title: string, flag: 0 | 1) => ({ picture: `medal/images/${stem}.svg`, title, flag });

const large = [
  medal('ccml', '初出茅庐', 0),
  medal('xymq', '小有名气', 0),
  medal('cgbd', '才高八斗', 0),
  medal('jhdw', '计划到位', 0),
  medal('jxsy', '匠心手艺', 1),
  medal('dmdd', '独门独到', 1),
  medal('sjbz', '身经百战', 1),
  medal('tdzz', '团队支柱', 1),
  medal('wnbp', '万难不怕', 1),
];
const small = [
  medal('learning_time', '学习时长', 0),
  medal('tasl_rate', '任务完成', 0),
  medal('results', '业绩达成', 1),
  medal('vip_achieve', '会员达成', 1),
];

/** The medals. There is no service for them, so all users see the same ones. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    draw('.large', 'medal', large);
    draw('.ul-list', 'medal', small);
  },

  FlexRight: () =>
    VekApiUI.openWindow('base', 'statistical_rules', { title: '统计规则', content: 'html/user/medal/statistical_rules' }),

  openMedal(tapped: Medal, tile: HTMLElement) {
    const { title, flag } = tapped;
    const params = {
      imgurl: $(tile).find('img').prop('src'),
      enordis: flag === 0 ? '获取成功' : '未获得',
      title: small.includes(tapped) ? title : '',
      flag,
    };
    void VekApiUI.ask({ url: 'html/user/medal/medal_modal', name: 'medal_modal', params });
  },
});
