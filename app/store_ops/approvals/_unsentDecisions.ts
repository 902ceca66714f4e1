// Cashier bills that may not have received the decision on their discount yet. The server doesn't list them, so the phone
// does.
import { VekApi } from 'core';

const storeKey = 'untold_bills';
const bills = (): string[] => (VekApi.storage(storeKey) ?? '').split(',').filter(Boolean);
const keep = (billIds: string[]): void => void VekApi.storage(storeKey, billIds.join());

export const isUnsent = (billId: string): boolean => bills().includes(billId);
export const noteUnsent = (billId: string): void => keep([...new Set([...bills(), billId])]);
export const forgetUnsent = (billId: string): void => keep(bills().filter((id) => id !== billId));
