/** The text of a local file; empty when it can't be read. */
export function readFile(address: string, callback?: (text: string) => void): string {
  const text = globalThis.device?.files.readNow(address) ?? '';
  callback?.(text);
  return text;
}

export const isDirExit = (address: string): boolean => globalThis.device?.files.kind(address) === 'folder';
export const isFileExit = (address: string): boolean => globalThis.device?.files.kind(address) === 'file';
