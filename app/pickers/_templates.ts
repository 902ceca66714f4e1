import { VekApiUI, type ServerRecord } from 'core';
import { text } from 'kit';
import { pickList } from './_pick';

export interface Template {
  title: string;
  content: string;
}

/** The page's list of message templates; the window's footer confirms the chosen one. */
export function listTemplates(query: ServerRecord) {
  const templates = pickList({
    service: 'MiraBrelService.Message.QueryMessageTemplateService',
    query: ({ page, size }) => ({ pageIndex: page, pageSize: size, ...query }),
    pageSize: 15,
    id: 'id',
    name: 'msg_title',
    fields: (_, index) => ({ number: String(index + 1).padStart(2, '0') }),
    changed: (_, total) => void VekApiUI.callFunction(device.page.window, '', total ? 'showFootCommitBtn' : 'hideFootCommitBtn'),
  });
  return {
    reload: templates.reload,
    chosen(): Template | undefined {
      const [template] = templates.chosen();
      return template && { title: text(template, 'msg_title'), content: text(template, 'msg_content') };
    },
  };
}
