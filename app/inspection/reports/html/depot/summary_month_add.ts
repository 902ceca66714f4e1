/*
 * Takes a text and photos for the monthly summary, uploads the photos and then saves the text with
 * their paths. `onSave` stops at a missing text before it uploads anything. After a successful
 * save it opens the list of summaries with `closePreWin`, which makes that list close this form.
 */
import { definePage, VekApi, VekApiUI } from 'core';
import { form, mediaField, save } from 'kit';

const photos = mediaField('#photos', {
  capture: { quality: 100, width: 640, height: 640 },
  full: '最多只能选择9张',
});

/** Here a manager sums up the store's month. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
  },

  onRightBtnClick: () => page.openSummaries('店长月总结记录'),

  openSummaries(title: string, more = {}) {
    VekApiUI.openWindow('base', 'depot_summary_month', { title, content: 'html/depot/summary_month', ...more });
  },

  async onSave() {
    const input = form.field('showcontent');
    const content = String(input.val());
    if (!content) {
      VekApiUI.focusInput(input);
      return void VekApiUI.showToast('请输入报告内容', 1000);
    }
    const sent = await photos.upload((failed) => ({ msg: `有${failed}张图片上传失败，是否继续保存？`, sureText: '继续保存' }));
    // No result means that the upload was given up, for example because the user won't save
    // without a failed photo. An empty result means that there is no photo to save.
    if (!sent) return;
    if (!sent.length) return void VekApiUI.showToast('请选择图片');
    const { USERID: userId, DEPARTID: depotId } = VekApi.getLoginUser();
    // Paths a.jpg and b.jpg become "a.jpg,b.jpg". The same string is the proof in `lookUp`.
    const images = sent.map(({ path }) => path).join();
    const saved = await save({
      service: 'keloBrelService.service_ckdepot.VqAddDepotMgrRptService',
      params: { content, images, userId, depotId },
      done: '保存成功',
      failed: '新增店长月总结失败',
      lookUp: {
        service: 'keloBrelService.service_ckdepot.QueryVqDepotMgrRptService',
        params: { pageindex: 1, pagesize: 10, depotId },
        proof: images,
      },
    });
    // The list takes the place of this window.
    if (saved) page.openSummaries('店长月总结查询', { closePreWin: true });
  },
});
