import { text } from 'kit';

/** One field of all records, joined as the server takes it. */
export const join = (records: object[], field: string): string => records.map((record) => text(record, field)).join();
