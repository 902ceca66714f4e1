/*
 * Turns the stored path of a picture into its address on the file server, and picks other sizes by
 * swapping a folder name inside that address. The full address comes first, the list size is
 * derived from it, and most small and bigger variants are derived from the list size. An empty
 * path gives an empty address throughout.
 */
import { storage } from './stores';

/** The subject of a picture, which decides its folder. */
type Kind = 'style' | 'user' | 'clerk' | 'vip' | 'depotdisplay' | 'depot' | 'brand' | 'attachment' | (string & {});

const folders: Record<string, string> = {
  style: 'Style/Original/',
  user: 'User/',
  clerk: 'User/',
  vip: 'VIP/',
  depotdisplay: 'DepotDisplay/Original/',
  depot: 'Department/',
  brand: 'Brand/',
  attachment: 'Attachment/',
};
const prefixes = /^(Style\/Original|User\/|VIP\/|DepotDisplay\/Original|Department\/|Brand\/|Attachment\/)/;

const isPerson = (type?: Kind) => type === 'vip' || type === 'user' || type === 'clerk';

/** Address of a stored picture, from the path that the server gives. */
export function getImage(imgurl?: string | null, type?: Kind): string {
  if (!imgurl) return '';
  if (/https?:\/\//.test(imgurl)) return imgurl;
  const root = (storage('FileServerURL') ?? '').replace(/\/$/, '');
  // A path that already begins with a known folder gets none added. An unknown or missing type
  // counts as style: "a.jpg" becomes "Style/Original/a.jpg" below UploadFiles.
  const folder = prefixes.test(imgurl) ? '' : (folders[type || 'style'] ?? folders.style);
  return `${root}/UploadFiles/${folder}${imgurl.replace(/^\//, '')}`;
}

/** The address of a picture in the size for lists. */
export function getImageUrl(imgurl?: string | null, type?: Kind): string {
  const address = getImage(imgurl, type);
  if (isPerson(type)) return address;
  const size = ['Original', '48x60', '450x600'].find((each) => address.includes(each));
  return size ? address.replace(size, '120x160') : address;
}

export function getSmallImageUrl(imgurl?: string | null, type?: Kind): string {
  const address = getImageUrl(imgurl, type);
  if (type === 'vip') return address.replace('UploadFiles/VIP', 'UploadFiles/VIP/48x48');
  if (isPerson(type)) return address.replace('UploadFiles/User', 'UploadFiles/User/48x48');
  if (type !== 'depotdisplay') return address.replace('120x160', '48x60');
  // Starts again from the full address, because `getImageUrl` has already replaced the "Original"
  // that this swap looks for.
  return getImage(imgurl, type).replace('UploadFiles/DepotDisplay/Original', 'UploadFiles/DepotDisplay/200x130');
}

/**
 * "Style/Original/a.jpg" passes through "Style/120x160/a.jpg" to "Style/450x600/a.jpg"; an address
 * without "120x160" stays unchanged.
 */
export const getBiggerImageUrl = (imgurl?: string | null, type?: Kind): string =>
  getImageUrl(imgurl, type).replace('120x160', '450x600');
