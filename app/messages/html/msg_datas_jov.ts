/*
 * Gives type 1020 another name and remark in this edition.
 */
import { Brel } from 'core';

Brel.MsgMenu.add('1020', { msg_type_name: '学习答题', msg_type_remark: '学习答题' });
