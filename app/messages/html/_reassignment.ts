/** In two editions, the members of a clerk who leaves are given to other clerks by tasks of this type. */
export const reassignment: Parameters<typeof import('core').Brel.MsgMenu.register>[0] = {
  '1011': ['会员归属修改', '导购离职后会员归属修改任务', 'html/task/list_exclerk', 'icon-ed22'],
};
