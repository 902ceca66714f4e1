// Photos of both circles. Each photo belongs to an item: a place of the display, or a piece of the outfit.
import { doPhotoBrowser, html, type Markup, type ServerRecord, Vek, VekApi } from 'core';
import { rowsOf, text } from 'kit';

/** A photo as the pages of the circles pass it to each other. */
export interface ItemPhoto extends ServerRecord {
  /** The id of the photo's item. */
  ID: string;
  IMG_URL: string;
  /** The name of the photo's item. */
  TYPE_NAME: string;
  /** The text below the photo. */
  PHOTO_NAME: string;
  /** The photo's position among the photos of its item, from 0. */
  INDEX: number;
}

/** A photo without a position yet. `alone` is its name in case it stays the only photo of its item. */
type Loose = Pick<ItemPhoto, 'ID' | 'IMG_URL' | 'TYPE_NAME'> & { alone?: string };

const ofSameItem = <T extends Loose>(photos: T[], { ID }: Loose): T[] => photos.filter((one) => one.ID === ID);

/** Gives each photo its position, and a number in its name where the item has several photos. */
export const numbered = (photos: Loose[]): ItemPhoto[] =>
  photos.map((photo) => {
    const all = ofSameItem(photos, photo);
    const INDEX = all.indexOf(photo);
    const { ID, IMG_URL, TYPE_NAME, alone = TYPE_NAME } = photo;
    return { ID, IMG_URL, TYPE_NAME, INDEX, PHOTO_NAME: all.length > 1 ? `${TYPE_NAME}${INDEX + 1}` : alone };
  });

/** Puts the photos of each item together. The items keep the order in which they first occur. */
export const byItem = (photos: Loose[]): ItemPhoto[] =>
  numbered([...new Set(photos.map(({ ID }) => ID))].flatMap((ID) => photos.filter((photo) => photo.ID === ID)));

/** Moves an item's first photo next to its second one; all other photos keep their order. */
export function paired(photos: Loose[]): ItemPhoto[] {
  const line: Loose[] = [];
  for (const photo of photos) {
    const [first, ...others] = ofSameItem(line, photo);
    if (first && !others.length) line.push(...line.splice(line.indexOf(first), 1));
    line.push(photo);
  }
  return numbered(line);
}

/** A record may hold several photos, joined by ",". */
const pathsOf = (record: unknown): string[] => {
  const [path, ...others] = text(record, 'img').split(',');
  return others.length ? [path!, ...others].filter(Boolean) : [path!];
};

/**
 * The photos in a post's records. `item` is the field with the item's id, and `unnamed` stands in for a missing name. If a
 * photo is the only one of its item, its name comes from one of the fields `loneNames`.
 */
export const photosIn = (records: unknown, item: string, unnamed = '', ...loneNames: string[]): Loose[] =>
  rowsOf(records).flatMap((record) =>
    pathsOf(record).map((IMG_URL) => ({
      ID: text(record, item),
      IMG_URL,
      TYPE_NAME: text(record, 'name') || unnamed,
      alone: text(record, ...loneNames, 'name') || unnamed,
    })),
  );

/** Head office's example photos of each item. */
export const samplesOf = (items: unknown): ItemPhoto[] =>
  byItem(
    rowsOf(items).flatMap((item) =>
      rowsOf(Vek.getVal(item, 'imglist', '1')).map((sample) => ({
        ID: text(item, 'id'),
        IMG_URL: text(sample, 'img'),
        TYPE_NAME: text(item, 'type_name', 'name') || '示意图',
      })),
    ),
  );

const columnsOf = (count: number) => (count === 1 ? 'col1' : count === 2 || count === 4 ? 'col2' : 'col3');

/** A grid of photos with their names. A tap on a photo runs the page's `onPhotoClick`, and a tap on its cross `onDelPhoto`. */
export const photoGrid = (photos: ItemPhoto[], columns = columnsOf(photos.length), canDelete = false, more?: Markup): Markup =>
  html`<div class="photoes ${columns}">${photos.map(
    ({ IMG_URL, PHOTO_NAME }) =>
      html`<div class="photo" tap="onPhotoClick" role="button" aria-label="${PHOTO_NAME || '图片'}"><img isload="0" loadsrc="${IMG_URL}" img_type="style" type="1" alt=""><span class="photo-name">${PHOTO_NAME}</span>${
        canDelete && html`<i class="photo-del" tap="onDelPhoto" role="button" aria-label="删除"></i>`
      }</div>`,
  )}${more}</div>`;

/** Shows the photos over the whole screen, beginning with the one at `activeIndex`. */
export const browse = (photos: ItemPhoto[], activeIndex: number): void =>
  doPhotoBrowser({ images: photos.map(({ IMG_URL }) => VekApi.getImage(IMG_URL, 'style')), activeIndex, showList: false });
