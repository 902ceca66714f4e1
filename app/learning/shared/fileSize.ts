/*
 * Turns a byte count into a short text, using the first unit whose limit lies above it.
 */
import { Vek } from 'core';

/**
 * The limits are exclusive: 500 * 1024 bytes give "500.00K", but 900 * 1024 are past the first
 * limit and give "0.88M".
 */
const units: [below: number, size: number, name: string][] = [
  [800 * 1024, 1024, 'K'],
  [999 * 1024 ** 2, 1024 ** 2, 'M'],
  [Infinity, 1024 ** 3, 'G'],
];

/** A size such as "0.78M"; "" if it isn't known. */
export function sizeText(size: unknown): string {
  const bytes = Vek.getFloatValue(size);
  if (!(bytes > 0)) return '';
  if (bytes < 100) return `${bytes}B`;
  const [, unit, name] = units.find(([below]) => bytes < below)!;
  return `${(bytes / unit).toFixed(2)}${name}`;
}
