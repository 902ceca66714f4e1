import { Vek, VekApiUI, type ServerRecord } from 'core';
import { pickList } from './_pick';

export interface Template {
  title: string;
  content: string;
}

/** The page's list of message templates; the window's footer confirms the chosen one. */
export function listTemplates(query: ServerRecord, empty: string) {
  const templates = pickList({
    service: 'MiraBrelService.Message.QueryMessageTemplateService',
    query,
    pageSize: 15,
    id: 'id',
    name: 'msg_title',
    empty,
    changed: (_, total) => void VekApiUI.callFunction(device.page.window, '', total ? 'showFootCommitBtn' : 'hideFootCommitBtn'),
  });
  return {
    reload: templates.reload,
    chosen(): Template | undefined {
      const [template] = templates.chosen();
      return template && { title: Vek.getVal(template, 'msg_title', '1'), content: Vek.getVal(template, 'msg_content', '1') };
    },
  };
}
