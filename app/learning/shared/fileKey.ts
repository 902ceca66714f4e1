const isWeb = (address: string): boolean => /^https?:\/\//i.test(address);

/** A name may hold a "%" that encodes nothing. */
function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/**
 * What the server knows a file by: a path below its attachments, a code, or a web address. Records hold it URI-encoded; a
 * web address that stands there as it is keeps its own encoding.
 */
export const fileKey = (address: string): string => (isWeb(address) ? address : decoded(address));

/** The file's own name, without folders and without what a web address asks for. */
export function fileName(address: string): string {
  const key = fileKey(address);
  const path = isWeb(key) ? decoded(key.replace(/[?#].*/, '')) : key;
  return path.split('/').filter(Boolean).at(-1) ?? '';
}

/** Where the file lies; "" while nobody knows the file server's `root`. */
export function fileAddress(address: string, root = ''): string {
  const key = fileKey(address);
  if (isWeb(key) || !root) return isWeb(key) ? key : '';
  const path = key.split('/').map(encodeURIComponent).join('/');
  return `${root.replace(/\/$/, '')}/${path.includes('/') ? 'UploadFiles/Attachment/' : 'Download?type=14&code='}${path}`;
}
