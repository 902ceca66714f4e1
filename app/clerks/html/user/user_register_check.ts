import { $, definePage, VekApiUI } from 'core';
import { draw, form, request, rowsOf, save, text } from 'kit';
import { isWaiting, services, showRegistration } from '../../applications/_registration';

let departmentId = '';

/** Lets the store accept a newcomer and choose her positions, or refuse her. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    showRegistration({
      fields: (application) => ({ isReviewed: !isWaiting(application) }),
      loaded(application) {
        departmentId = text(application, 'departmentId');
        $('.decision').toggleClass('dn', !isWaiting(application));
      },
    });
  },

  async onSelect() {
    VekApiUI.loader.show();
    const { success, msg, data } = await request(`${services}/get/depot/role`, { method_type: 'GET' });
    const jobs = success ? rowsOf(data) : [];
    if (!jobs.length) return void VekApiUI.showToast(success ? '暂无可选的职位' : msg || '获取职位失败');
    draw('.sheet-body', 'job', jobs);
    $('.dialog-mask').removeClass('dn');
  },

  toggleJob: (_: unknown, job: HTMLElement) => job.classList.toggle('checked'),

  onSelectJob() {
    const jobs = $('.choice.checked').toArray();
    if (!jobs.length) return void VekApiUI.showToast('请至少选择一个职业');
    form.fill('roles', jobs.map((job) => job.getAttribute('val')).join(), jobs.map((job) => job.textContent).join('，'));
    page.onClose();
  },

  onClose: () => void $('.dialog-mask').addClass('dn'),

  /** The back key closes the list of positions first, and only then the page. */
  onKeyBackCall(): boolean {
    const isChoosing = !$('.dialog-mask').hasClass('dn');
    page.onClose();
    return !isChoosing;
  },

  async onCheck(_: unknown, button: HTMLElement) {
    const state = Number(button.getAttribute('val'));
    const rolesStr = form.value('roles');
    if (state === 1 && !rolesStr) return void VekApiUI.showToast('请选择该用户的职位');
    await save({
      service: `${services}/depot/approve`,
      params: { state, rolesStr, remark: form.value('remark'), aplId: device.page.params.applyId, departmentId, autType: 2 },
      confirm: state === 1 ? '确定通过该用户的注册审核吗？' : '确定不通过该用户的注册审核吗？',
      failed: '提交失败',
      close: true,
    });
  },
});
