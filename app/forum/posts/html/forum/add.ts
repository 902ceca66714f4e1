/*
 * Collects a text, files and an optional type, and saves them as a new post. The types and
 * `common_ops` come from the opening page as parameters, and `writing` holds the input and decides
 * whether the user may leave.
 */
import { $, definePage, recordOf, type ServerRecord, userInfo, VekApiUI } from 'core';
import { because, draw, oneAtATime, rowsOf, save, startWriting, text } from 'kit';

const { common_ops, forum_type: pages } = device.page.params;
const writing = startWriting({ goOn: '有图片上传失败，是否继续提交？' });

/**
 * 0 stands for no chosen type and is sent as such.
 */
let typeId: string | 0 = 0;

/** The editor for a post to all colleagues, with photos and videos. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    // The editor offers only the types of the first page.
    const types = rowsOf(rowsOf(pages)[0]?.items);
    draw('.types .vek-ops', 'type', types);
    $('.types').toggleClass('dn', !types.length);
  },

  /** A second tap on a type cancels the choice. */
  chooseType(type: ServerRecord, chip: HTMLElement) {
    // `end()` leads back from the siblings to the tapped chip, so `hasClass` reads its state after
    // the toggle.
    const isChosen = $(chip).toggleClass('checked').siblings().removeClass('checked').end().hasClass('checked');
    typeId = isChosen ? text(type, 'forum_type') : 0;
  },

  onKeyBackCall: writing.mayLeave,

  onRightBtnClick: oneAtATime(async () => {
    const written = await writing.read();
    if (!written) return;
    const { words, files } = written;
    const attachList = files.map(({ path, isVideo }, order_index) => ({
      url: path,
      media_type: isVideo ? '1' : '0',
      order_index,
    }));
    // The fields written after `common_ops` replace those of the same name in it.
    await save({
      service: 'MiraBrelService.forum.SaveForumPostService',
      params: {
        ...recordOf(common_ops),
        content: words,
        post_type: files.length ? '0' : '2',
        forum_type: typeId,
        post_user_id: userInfo!.USERID,
        attachList: JSON.stringify(attachList),
        nature_type: '0',
      },
      failed: because('发帖失败'),
      // The answer goes back to the list, whose `onAddForum` reads `flag` and `remind` from it.
      close: ({ data }) => data,
    });
  }),
});
