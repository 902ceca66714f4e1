const isWeb = (address: string): boolean => /^https?:\/\//i.test(address);

/** Decodes a URI-encoded text. A name may hold a "%" that isn't part of an encoding: it is returned as it is. */
function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/**
 * The key by which the server knows a file: a path below its attachments, a code, or a web address. Paths and codes are
 * URI-encoded in the records. So are some web addresses; the others stay as they are.
 */
export const fileKey = (address: string): string => (isWeb(address) ? address : decoded(address));

/** The name of the file, without folders and without the query of a web address. */
export function fileName(address: string): string {
  const key = fileKey(address);
  const path = isWeb(key) ? decoded(key.replace(/[?#].*/, '')) : key;
  return path.split('/').filter(Boolean).at(-1) ?? '';
}

/** The address of a file; "" if the address of the file server, `root`, isn't known. */
export function fileAddress(address: string, root = ''): string {
  const key = fileKey(address);
  if (isWeb(key) || !root) return isWeb(key) ? key : '';
  const path = key.split('/').map(encodeURIComponent).join('/');
  return `${root.replace(/\/$/, '')}/${path.includes('/') ? 'UploadFiles/Attachment/' : 'Download?type=14&code='}${path}`;
}
