/*
 * Lists the templates of type '0' that belong to the logged-in user and hands the marked one to
 * the opener. `ready` has to run before the two button handlers, because both use the list it
 * creates.
 */
import { definePage, VekApi, VekApiUI } from 'core';
import { listTemplates } from '../../_templates';
import { answerWindow } from '../../_opener';

let templates: ReturnType<typeof listTemplates>;

/** Asks for one of the texts that the clerk keeps for messages. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    templates = listTemplates({ type: '0', create_user_id: VekApi.getLoginUser().USERID });
  },

  async onRightBtnClick() {
    const added = await VekApiUI.ask({
      url: 'base',
      name: 'addSmsTemplate',
      inWindow: true,
      eventName: 'onAddSmsTemplate',
      params: { title: '添加短信模板', content: 'html/main/tmpl_sms_add', footer_file: 'html/templates/foot_commit_btn' },
    });
    if (added !== undefined) templates.reload();
  },

  onFootCommitBtn() {
    const chosen = templates.chosen();
    // The template's title is handed over as `msg_type`, and `title` itself stays empty.
    if (chosen) answerWindow({ msg_type: chosen.title, content: chosen.content, title: '' });
    else void VekApiUI.showToast('请选择短信模板');
  },
});
