/**
 * Keeps one number; importers read it live and change it through setCount.
 */
export let count = 0;
export const setCount = (value: number): void => void (count = value);
