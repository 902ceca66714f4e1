/** A text for use inside a pattern that matches it literally. */
export const escapePattern = (text: string): string => text.replace(/[\\^$.*+?()[\]{}|]/g, '\\$&');

/** Modes and flags come as text, number or boolean: 1, "1" and true choose the same. */
export const choice = (value: unknown): string => String(typeof value === 'boolean' ? Number(value) : value);
