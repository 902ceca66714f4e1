/** Escapes a text so that a pattern matches it literally. */
export const escapePattern = (text: string): string => text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');

/** Modes and flags come as text, number or boolean: 1, "1" and true mean the same. */
export const choice = (value: unknown): string => String(typeof value === 'boolean' ? Number(value) : value);
