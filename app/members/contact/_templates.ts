import { $, definePage, VekApi, VekApiUI, type ServerRecord } from 'core';
import { list, rowsOf, save, text } from 'kit';
import { service, templateTypes } from './_contacts';

const isCall = String(device.page.params.type) === 'phone';

const lists: ReturnType<typeof list>[] = [];
let kind = '';
/** The template that was put into the message. */
let taken = '';

/** The field for the message. A call has none. */
export const message = (): JQuery<HTMLTextAreaElement> => $<HTMLTextAreaElement>('#text');

/** The server answers several kinds of texts, and for each kind its texts. */
const createList = (at: string, isOwn: boolean) =>
  list({
    at,
    pageSize: 10,
    query: ({ page: pageindex, size: pagesize }) => ({
      clerk_id: isOwn ? VekApi.getLoginUser().USERID : '',
      type_query: kind,
      pageindex,
      pagesize,
    }),
    async service(query) {
      const result = await VekApi.invoke(`${service}.QueryPosVipMaintainTemplateListService`, query);
      if (!result.success) return result;
      const texts = rowsOf(result.data).flatMap((group) =>
        rowsOf(VekApi.getVal(group, 'list', '1')).map((entry, nth) => ({
          ...entry,
          kind: nth ? '' : text(group, 'msg_title'),
        })),
      );
      return { ...result, data: { ...result.data, data: texts } };
    },
    // The clerk can delete only her own texts, not the company's.
    fields: () => ({ isOwn }),
    empty: isOwn ? '还没有个人模版' : '暂无数据',
    // In a call the clerk reads the texts aloud, so they can't be tapped.
    loaded: ({ list: box }) => void (isCall && $(box).find('.row').removeAttr('tap')),
  });

/** The prepared texts: the company's, and the clerk's own. A tap puts a text into the message. */
export const templates = definePage({
  showTemplates() {
    $('.tabs').createVekTab({ tabs: [{ name: '官方' }, { name: '个人' }], borderBottom: true, onTabClick: templates.onTab });
    lists.push(createList('#official', false), createList('#own', true));
  },

  /** When the clerk changes to the other tab, a template leaves the message; her own text stays. */
  onTab() {
    if (message().val() === taken) templates.write('');
    templates.reload();
  },

  reload: () => lists[$('.vektab.active').index()]?.reload(),

  write(text: string) {
    taken = text;
    message().val(text);
    templates.fit();
  },

  fit: () => void message().autoHeight(),

  onChooseItem(template: ServerRecord, row: HTMLElement) {
    $('.list .checked').removeClass('checked');
    $(row).addClass('checked');
    templates.write(text(template, 'msg_content'));
  },

  async onDeleteItem(template: ServerRecord) {
    if ((await device.dialogs.confirm({ text: '您确定要删除吗?', buttons: ['取消', '确定'] })) !== 2) return;
    const params = { id: text(template, 'id'), state: -1 };
    const name = `${service}.UpdateVipMaintainTemplateStateService`;
    if (await save({ service: name, params, done: '删除成功', failed: '删除失败', repeatable: true })) templates.reload();
  },

  async onAddTemplate() {
    const added = await VekApiUI.ask({
      url: 'base',
      name: 'choose_sms_add',
      inWindow: true,
      eventName: 'onAddSmsChoose',
      params: { title: '新建个人模版', content: 'html/vip/choose_sms_add', footer_file: 'html/templates/foot_commit_btn' },
    });
    if (added !== undefined) $('.vektab').last().trigger('click');
  },

  async onFilterClick() {
    VekApiUI.loader.show();
    const textData = [
      { value: '', valueText: '不限' },
      ...(await templateTypes()).map(({ id, name }) => ({ value: id, valueText: name })),
    ];
    const choice = await VekApiUI.showMiddleMenu({
      textTitle: '请选择模版类型',
      textData,
      valueName: 'value',
      valueTextName: 'valueText',
      textDefault: kind,
    });
    if (!choice?.value) return;
    kind = choice.value.value;
    $('.kind').text(choice.value.valueText);
    templates.reload();
  },
});
