/** In this order: "审核不通过" is no pass, and "待整改" no mere wait. */
const looks: [RegExp, string][] = [
  [/[不未]通过|不同意|驳回|拒绝|待整改|缺卡/, 'danger'],
  [/^待|^未(提交|发货|反馈)|中$/, 'waiting'],
  [/^(?!未).*(通过|同意|完成)|^已(审批|审核|整改|提交|发货|到账|确认)/, 'success'],
];

/**
 * The look of a record's state by its words, for its `tag`: refused, waiting for somebody, or done. What is closed or
 * hasn't begun has none.
 */
export const stateLook = (name: string): string => looks.find(([words]) => words.test(name))?.[1] ?? '';
