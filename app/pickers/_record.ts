import { Vek } from 'core';

/** A record's field as a text, whatever the letter case of its name; "" when there is none. */
export const read = (record: unknown, field: string): string => String(Vek.getVal(record, field, '1') ?? '');

/** One field of all records, joined as the server takes it. */
export const join = (records: object[], field: string): string => records.map((record) => read(record, field)).join();
