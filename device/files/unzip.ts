import { unzipSync } from 'fflate';

/**
 * The files in an archive by their paths. Null when the archive can't be read, or when an entry would be written
 * outside its folder.
 */
export function unpack(archive: Uint8Array): [path: string, bytes: Uint8Array<ArrayBuffer>][] | null {
  const files: [string, Uint8Array<ArrayBuffer>][] = [];
  try {
    for (const [name, bytes] of Object.entries(unzipSync(archive))) {
      // Archives from Windows may use backslashes.
      const path = name.replaceAll('\\', '/');
      if (/^\/|^\w:|(^|\/)\.\.(\/|$)/.test(path)) return null;
      if (!path.endsWith('/')) files.push([path.replace(/^(\.\/)+/, ''), bytes as Uint8Array<ArrayBuffer>]);
    }
  } catch {
    return null;
  }
  return files;
}
