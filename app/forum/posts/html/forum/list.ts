/*
 * Shows the posts of the chosen tab and keeps each card in step with praises, comments, new posts
 * and deletions. `ready` starts the unread count and the types of posts without waiting for
 * either, then draws the tabs and the list. Single changes go through `showCounts`, which updates
 * one card, while a new or deleted post makes the list load again. The types are kept as a
 * promise, which `toAddFormPost` awaits before it opens the editor.
 */
import { $, definePage, type ServerRecord, showGoldAward, userInfo, VekApiUI } from 'core';
import { because, covered, Header, latest, list, type List, number, oneAtATime, request, rowsOf, save, text } from 'kit';
import { openProfile } from '../../../../engagement/shared/profile';
import { getSummary, praising, type Summary } from '../../../../engagement/shared/talk';
import { describePost } from '../../_post';

type Tab = [name: string, val: string];

/** The tabs, with the code of the posts that each of them shows. */
export const natures: Tab[] = [
  ['全部', ''],
  ['官方', '1'],
  ['最热', '2'],
  ['我的', '0'],
];

const targetOf = (post: ServerRecord) => ({ type: '3', ref_id: text(post, 'post_id') });

/**
 * Undefined until `showPosts` has run, so handlers that may be called earlier use `?.`.
 */
let posts: List<ServerRecord> | undefined;
let types: Promise<ServerRecord[]> | undefined;

const readUnread = latest(() => request('MiraBrelService.forum.QueryUnReadMsgCountService', { user_id: userInfo!.USERID }));

/** The posts of colleagues, with their comments and praises. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    Header.setButton({
      rightBtnIcon: [
        { val: 'message', icon: 'icon-eb50' },
        { val: 'insert', icon: 'icon-f311' },
      ],
    });
    // The user may have read messages on another page or while the app was in the background, so
    // the number is read again on return.
    device.events.on('viewappear', () => void page.getUnreadNums());
    device.events.on('resume', () => void page.getUnreadNums());
    // The name has to equal the `eventName` that `toAddFormPost` passes to the editor.
    VekApiUI.addEventCallback('onAddForum', page.onAddForum);
    // A post's own page reports its new comments and praises.
    VekApiUI.addEventCallback('onPostCounted', page.showCounts);
    void page.getUnreadNums();
    void page.setFormTypes();
  },

  /** The types are loaded for the editor. They aren't needed for the tabs, which are fixed. */
  setFormTypes(): unknown {
    // Not awaited, so that slow types don't hold up the posts.
    void page.getFormTypes();
    return page.showPosts(natures);
  },

  /** Loads the types of posts once. After a failure the next call tries again. */
  getFormTypes(): Promise<ServerRecord[]> {
    // Keeping the promise instead of its result lets a tap on the editor's button join a request
    // that is still under way.
    types ??= request('MiraBrelService.forum.QueryFilterVqForumTypeService').then(({ data }) => {
      const found = rowsOf(data).filter((type) => text(type, 'id') && text(type, 'TYPE_NAME'));
      // An empty result counts as a failure too, so that the editor can get its types later.
      if (!found.length) types = undefined;
      return found;
    });
    return types;
  },

  showTabs(tabs: Tab[]) {
    $('.tabs').createVekTab({
      borderBottom: true,
      tabs: tabs.map(([name, val]) => ({ name, attr: { val } })),
      // A tap on the open tab loads it anew.
      onTabClick: () => page.refresh(),
    });
  },

  showPosts(tabs: Tab[]) {
    // The tabs come first, because the list's query reads the active one from the page.
    page.showTabs(tabs);
    posts = list({
      service: 'MiraBrelService.forum.QueryForumPostService',
      pageSize: 15,
      // Runs for each request, so a reload after a tap takes the newly chosen tab. Without an
      // active tab the empty code asks for all posts.
      query: ({ page: pageIndex, size: pageSize }) => ({
        ...page.chosen($('.tabs .vektab.active').attr('val') ?? ''),
        user_id: userInfo!.USERID,
        pageIndex,
        pageSize,
      }),
      fields: describePost,
      loaded: page.markLongTexts,
    });
  },

  chosen: (tab: string) => ({ forum_type: '', nature_type: tab }),

  refresh: () => posts?.reload(),

  /** Marks texts that are cut off. All texts are measured before the first mark changes the layout. */
  markLongTexts() {
    // One pixel of difference is allowed for rounding: with a height of 40, a content of 41 isn't
    // cut, but one of 42 is.
    const isCut = (_: number, words: HTMLElement) => words.scrollHeight > words.clientHeight + 1;
    $('.post-text:not(.cut)').filter(isCut).addClass('cut');
  },

  async getUnreadNums() {
    const unread = await readUnread();
    // After a failure the old number stays.
    if (unread?.success) Header.setCount('message', Number(unread.data));
  },

  onRightBtnClick({ val }: { val?: string }) {
    if (val === 'insert') void page.toAddFormPost();
    if (val === 'message')
      VekApiUI.openWindow('base', 'forum_post_unread_nums', { title: '论坛消息', content: 'html/forum/unread_nums' });
  },

  toAddFormPost: oneAtATime(async () => {
    // Usually the types are there already. Otherwise this waits for them, or asks again if none
    // were found before.
    const found = await covered(page.getFormTypes());
    const items = found.map((type) => ({
      itemText: text(type, 'TYPE_NAME'),
      forum_type: text(type, 'id'),
      iconClass: 'icon-tag',
    }));
    // Splits the types into pages of eight: 19 types give pages of 8, 8 and 3. No types give no
    // pages, and the editor then hides its choice.
    const pages = Array.from({ length: Math.ceil(items.length / 8) }, (_, index) => ({
      index,
      items: items.slice(index * 8, index * 8 + 8),
    }));
    const params = { title: '发帖', rightBtnText: '发布', forum_type: pages, eventName: 'onAddForum' };
    VekApiUI.openWindow('base', 'forum_add', { ...params, content: 'html/forum/add' });
  }),

  onAddForum(saved: unknown) {
    page.refresh();
    // The reward is shown only if the answer's `flag` is 1.
    if (number(saved, 'flag') === 1) void showGoldAward(text(saved, 'remind'));
  },

  toViewPostDetail(post: ServerRecord) {
    const params = { title: '帖子详情', post_id: text(post, 'post_id'), post_type: text(post, 'post_type') };
    VekApiUI.openWindow('base', 'forum_post_info', { ...params, content: 'html/forum/info' });
  },

  toCommonUserInfo: (post: ServerRecord) => openProfile(text(post, 'post_user_id')),

  async toAddPostPraise(post: ServerRecord) {
    const target = targetOf(post);
    if (!(await save(praising(target)))) return;
    // The counts are read from the server instead of adding one here, so they include what
    // colleagues did meanwhile.
    const summary = await getSummary(target);
    if (summary) page.showCounts({ ...summary, post_id: target.ref_id });
  },

  showCounts({ post_id, ...counts }: Pick<Summary, 'is_praised' | 'comment_num' | 'praise_num'> & { post_id: string }) {
    // The ids are compared as text, because an event may carry a number. A post that isn't among
    // the loaded ones is passed over.
    const post = posts?.records().find((one) => text(one, 'post_id') === String(post_id));
    if (!post) return;
    posts!.update(post, counts);
    // The update can draw the card anew without its mark, so the texts are measured again.
    page.markLongTexts();
  },

  async deleteForumPost(post: ServerRecord) {
    const post_id = text(post, 'post_id');
    const deleted = await save({
      service: 'MiraBrelService.forum.DeleteForumPostService',
      params: { post_id },
      confirm: '确定要删除吗？',
      failed: because('删除失败'),
      repeatable: true,
    });
    // The following posts have moved up on the server, so the list is read again.
    if (deleted) posts!.refresh();
  },

  onKeyBackCall: () => VekApiUI.sendEvent('backGole'),
});
