// The row of a material with the user's progress, for `list({ row: 'material', fields: materialFields })`.
import { $, type ServerRecord, VekApiUI } from 'core';
import { number, text } from 'kit';
import templates from './_materials.html';

$(document.body).append(templates);

const states: Record<string, [name: string, look: string]> = { 0: ['未开始', ''], 1: ['已完成', 'success'] };

export function materialFields(material: ServerRecord): ServerRecord {
  const [state, look] = states[text(material, 'STORE_STATE')] ?? ['进行中', 'waiting'];
  return { state, look, isNew: number(material, 'READ_STATE') === 1, isPinned: number(material, 'IS_SET_TOP') === 1 };
}

/** The id of the last answer record, if it was submitted. */
export const lastRecord = (material: ServerRecord): string => text(material, 'SUBMIT_STATE') && text(material, 'LAST_RECORD_ID');

export const openDetails = (params: ServerRecord): void =>
  VekApiUI.openWindow('base', 'task_info_details', {
    title: '知识详情',
    content: 'html/study/task_info_details',
    ...params,
  });
