/** The first pattern that fits counts: "审核不通过" must not be taken for "通过", nor "待整改" for mere waiting. */
const looks: [RegExp, string][] = [
  [/[不未]通过|不同意|驳回|拒绝|待整改|缺卡/, 'danger'],
  [/^待|^未(提交|发货|反馈)|中$/, 'waiting'],
  [/^(?!未).*(通过|同意|完成)|^已(审批|审核|整改|提交|发货|到账|确认)/, 'success'],
];

/**
 * The class that colours the `tag` of a record's state, found by the state's words: refused, waiting for somebody, or
 * done. A state that is closed or hasn't begun has no colour.
 */
export const stateLook = (name: string): string => looks.find(([words]) => words.test(name))?.[1] ?? '';
