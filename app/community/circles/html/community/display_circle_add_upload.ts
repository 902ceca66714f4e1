import { definePage, getPhoto, VekApiUI, VekUploader } from 'core';
import { inTime, oneAtATime, rowsOf } from 'kit';
import { closeWithoutSamples, pairedCarousels } from '../../_carousels';
import { byItem, type ItemPhoto } from '../../_photos';

const { allImg, upImgs } = device.page.params.schemeInfo ?? {};
const scheme = rowsOf(allImg) as ItemPhoto[];
const { samples, effects } = pairedCarousels();

/** How many photos were ever added to each item. Deleted photos count too, so that no number is used twice. */
const counts = new Map<string, number>();
const count = (ID: string) => counts.set(ID, (counts.get(ID) ?? 0) + 1).get(ID)!;

let uploading = Promise.resolve();

async function store(path: string, { ID, TYPE_NAME }: ItemPhoto): Promise<void> {
  const [stored] = await VekUploader.upload([path], '0');
  if (!stored) return void VekApiUI.showToast('上传图片失败');
  effects.add([{ ID, TYPE_NAME, IMG_URL: stored.imgUrl!, PHOTO_NAME: `${TYPE_NAME}${count(ID)}`, INDEX: 0 }]);
  effects.show(effects.photos().length - 1);
}

/** The clerk photographs the store's display item by item, and sees the samples meanwhile. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (!scheme.length) return closeWithoutSamples();
    samples.add(scheme);
    effects.add(rowsOf(upImgs) as ItemPhoto[]);
    for (const { ID } of effects.photos()) count(ID);
  },

  onRightBtnClick: oneAtATime(async () => {
    // The sample is noted before the photo is taken: the clerk may look at other samples while the photo is uploading.
    const sample = samples.current();
    const path = sample && (await getPhoto({ quality: 100, width: 640, height: 640 }))?.path;
    if (!path) return;
    uploading = store(path, sample);
    await uploading;
  }),

  onDelete: (_photo: ItemPhoto, cross: HTMLElement) => effects.remove(cross.parentElement!),

  /**
   * Leaving the window hands over the photos in the order of the scheme. A photo that is still uploading comes along, unless that
   * takes too long.
   */
  async onKeyBackCall(): Promise<boolean> {
    await inTime(uploading, 20_000);
    const items = [...new Set(scheme.map(({ ID }) => ID))];
    if (items.length) VekApiUI.answer(byItem(items.flatMap((ID) => effects.photos().filter((photo) => photo.ID === ID))));
    return true;
  },
});
