import type { ServerRecord } from 'core';

export const topic = 'MiraBrelService.vip';

/** The states of a request by their codes, each with the look of its mark. */
const states: Record<string, [name: string, look: string]> = {
  0: ['待审批', 'waiting'],
  1: ['已同意', 'success'],
  2: ['已拒绝', 'danger'],
  3: ['已撤回', ''],
};

export function describeState(code: string): ServerRecord {
  const [stateName = '', look = ''] = states[code] ?? [];
  return { stateName, look };
}

export const memberStates = [
  { code: '1', name: '启用' },
  { code: '2', name: '停用' },
];

export const nameOfMemberState = (code: string): string => memberStates.find((state) => state.code === code)?.name ?? code;
