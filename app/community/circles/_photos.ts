// Photos of both circles. Each belongs to an item: a place of the display, or a piece of the outfit.
import { doPhotoBrowser, html, type Markup, type ServerRecord, Vek, VekApi } from 'core';
import { rowsOf, text } from 'kit';

/** A photo as the pages of the circles hand it on. */
export interface ItemPhoto extends ServerRecord {
  /** The item's. */
  ID: string;
  IMG_URL: string;
  /** The item's name. */
  TYPE_NAME: string;
  /** What stands below the photo. */
  PHOTO_NAME: string;
  /** Its place among those of its item, from 0. */
  INDEX: number;
}

/** Before it has its place. It may have another name in case it stays the item's only one. */
type Loose = Pick<ItemPhoto, 'ID' | 'IMG_URL' | 'TYPE_NAME'> & { alone?: string };

const ofSameItem = <T extends Loose>(photos: T[], { ID }: Loose): T[] => photos.filter((one) => one.ID === ID);

/** Where an item has several photos they are numbered. */
export const numbered = (photos: Loose[]): ItemPhoto[] =>
  photos.map((photo) => {
    const all = ofSameItem(photos, photo);
    const INDEX = all.indexOf(photo);
    const { ID, IMG_URL, TYPE_NAME, alone = TYPE_NAME } = photo;
    return { ID, IMG_URL, TYPE_NAME, INDEX, PHOTO_NAME: all.length > 1 ? `${TYPE_NAME}${INDEX + 1}` : alone };
  });

/** The photos of each item together, the items as they first come. */
export const byItem = (photos: Loose[]): ItemPhoto[] =>
  numbered([...new Set(photos.map(({ ID }) => ID))].flatMap((ID) => photos.filter((photo) => photo.ID === ID)));

/** An item's first photo moves beside its second one; all others stay in line. */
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
 * The photos in a post's records. `item` is the field with the item's id, and `unnamed` stands for a missing name. A lone
 * photo may go by another of the record's names.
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

/** What head office shows of each item, as an example for the stores. */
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

/** A grid of photos with their names. A tap runs the page's `onPhotoClick`, and one on the cross `onDelPhoto`. */
export const photoGrid = (photos: ItemPhoto[], columns = columnsOf(photos.length), canDelete = false, more?: Markup): Markup =>
  html`<div class="photoes ${columns}">${photos.map(
    ({ IMG_URL, PHOTO_NAME }) =>
      html`<div class="photo" tap="onPhotoClick" role="button" aria-label="${PHOTO_NAME || '图片'}"><img isload="0" loadsrc="${IMG_URL}" img_type="style" type="1" alt=""><span class="photo-name">${PHOTO_NAME}</span>${
        canDelete && html`<i class="photo-del" tap="onDelPhoto" role="button" aria-label="删除"></i>`
      }</div>`,
  )}${more}</div>`;

/** Over the whole screen, beginning with one of them. */
export const browse = (photos: ItemPhoto[], activeIndex: number): void =>
  doPhotoBrowser({ images: photos.map(({ IMG_URL }) => VekApi.getImage(IMG_URL, 'style')), activeIndex, showList: false });
