import { definePage, getPhoto, VekApiUI, VekUploader } from 'core';
import { oneAtATime, rowsOf } from 'kit';
import { closeWithoutSamples, pairedCarousels } from '../../_carousels';
import { byItem, type ItemPhoto } from '../../_photos';

const { allImg, upImgs } = device.page.params.schemeInfo ?? {};
const scheme = rowsOf(allImg) as ItemPhoto[];
const { samples, effects } = pairedCarousels();

/** How many photos each item has had here. A deleted one keeps its number. */
const counts = new Map<string, number>();
const count = (ID: string) => counts.set(ID, (counts.get(ID) ?? 0) + 1).get(ID)!;

let uploading: Promise<void> | undefined;

async function store(path: string, { ID, TYPE_NAME }: ItemPhoto): Promise<void> {
  const [stored] = await VekUploader.upload([path], '0');
  if (!stored) return void VekApiUI.showToast('上传图片失败');
  effects.add([{ ID, TYPE_NAME, IMG_URL: stored.imgUrl!, PHOTO_NAME: `${TYPE_NAME}${count(ID)}`, INDEX: 0 }]);
  effects.show(effects.photos().length - 1);
}

/** The store photographs its display, item by item, with the samples before its eyes. */
export const page = definePage({
  ready() {
    VekApiUI.initLayout();
    if (!scheme.length) return closeWithoutSamples();
    samples.add(scheme);
    effects.add(rowsOf(upImgs) as ItemPhoto[]);
    for (const { ID } of effects.photos()) count(ID);
  },

  onRightBtnClick: oneAtATime(async () => {
    // The person may look at other samples while the photo is on its way.
    const sample = samples.current();
    const path = sample && (await getPhoto({ quality: 100, width: 640, height: 640 }))?.path;
    if (!path) return;
    uploading = store(path, sample);
    await uploading;
  }),

  onDelete: (_photo: ItemPhoto, cross: HTMLElement) => effects.remove(cross.parentElement!),

  /** Leaving the window hands the photos over, in the order of the scheme. One that is still on its way comes along. */
  async onKeyBackCall(): Promise<boolean> {
    await uploading;
    const items = [...new Set(scheme.map(({ ID }) => ID))];
    if (items.length) VekApiUI.answer(byItem(items.flatMap((ID) => effects.photos().filter((photo) => photo.ID === ID))));
    return true;
  },
});
