/*
 * Draws one card for each subject record and then fills it with the groups nested in that record.
 * The list handles the cards. Its loaded callback passes them to drawGroups, which reads the
 * record back from the card's data. A tapped group opens the group window with group_type 1, where
 * the growth path page sends 2.
 */
import { $, definePage, type ServerRecord, Vek, VekApi, VekApiUI } from 'core';
import { draw, list, rowsOf, text, worded } from 'kit';

/**
 * A name of six letters stays whole. One of seven is cut to its first six, followed by "...".
 */
const maxNameLetters = 6;

/** The learning park: materials for everybody, in groups by subject. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    list({
      service: worded('mira-service-mobile/api/mobile/learninggroup/app/query/learninggroup', '获取数据失败'),
      query: () => ({ userId: VekApi.getLoginUser().USERID, state: '1', group_type: '1' }),
      loaded: ({ list: place }) =>
        $(place)
          .find('.card')
          .each((_, card) => page.drawGroups(card)),
    });
  },

  drawGroups(card: HTMLElement) {
    const groups = rowsOf(Vek.getVal($(card).data('record'), 'subList', '1'));
    draw($(card).find('.groups'), 'group', groups, (group) => {
      const name = text(group, 'GROUP_NAME');
      return {
        name: name.length > maxNameLetters ? `${name.slice(0, maxNameLetters)}...` : name,
        icon: text(group, 'ICON_IMG') || '../../css/home/images/learn.png',
      };
    });
  },

  openGroup: (group: ServerRecord) =>
    VekApiUI.openWindow('base', 'group_detail', {
      title: text(group, 'GROUP_NAME'),
      content: 'html/growth_path/group_detail',
      group_id: text(group, 'GROUP_ID'),
      group_type: 1,
    }),

  onKeyBackCall: () => VekApiUI.sendEvent('backGole'),
});
