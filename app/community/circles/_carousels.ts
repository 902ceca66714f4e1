// Two carousels: samples above, and below them the photos that were made after the samples. Pages import `_carousels.css`.
import { $, createRows, definePage, loadImageUrl, type ServerRecord, VekApiUI } from 'core';
import { rowsOf, text } from 'kit';
import markup from './_carousels.html';
import { browse, type ItemPhoto } from './_photos';

/** Photos side by side, one in view at a time, with its position such as "2/5". */
function carousel(at: string) {
  const track = $(at).find('.slides-track');
  const [box] = track;
  const photos = () =>
    track
      .children()
      .toArray()
      .map((slide) => $(slide).data('record') as ItemPhoto);
  const index = () => Math.min(Math.round(box!.scrollLeft / box!.clientWidth) || 0, Math.max(photos().length - 1, 0));
  const tell = () =>
    void $(at)
      .find('.position')
      .text(`${photos().length && index() + 1}/${photos().length}`);
  track.on('scroll', tell);

  return {
    photos,
    current: () => photos()[index()],

    add(added: ItemPhoto[]) {
      const slides = createRows($('#slide').html(), added);
      track.append(slides);
      if (slides.length) loadImageUrl(slides);
      tell();
    },

    show(wanted: number) {
      box!.scrollTo({ left: Math.max(wanted, 0) * box!.clientWidth, behavior: 'smooth' });
    },

    remove(slide: HTMLElement) {
      slide.remove();
      tell();
    },
  };
}

export function pairedCarousels() {
  $(document.body).append(markup);
  const panes = { samples: carousel('#samples'), effects: carousel('#effects') };
  definePage({
    onPhotoClick(_: ItemPhoto, slide: HTMLElement) {
      const pane = $(slide).closest('.pane').is('#samples') ? panes.samples : panes.effects;
      browse(pane.photos(), $(slide).index());
    },
  });
  return panes;
}

/**
 * Shows a post's photos beside their samples, beginning with the item that was tapped. Answers false when there are no
 * samples.
 */
export function viewPhotos({ allImg, upImg, clickItem }: ServerRecord): boolean {
  VekApiUI.initLayout();
  const { samples, effects } = pairedCarousels();
  if (!rowsOf(allImg).length) return false;
  samples.add(rowsOf(allImg) as ItemPhoto[]);
  effects.add(rowsOf(upImg) as ItemPhoto[]);
  if (!clickItem) return true;
  for (const pane of [samples, effects]) {
    const isOfItem = ({ ID }: ItemPhoto) => ID === text(clickItem, 'id');
    const exact = pane.photos().findIndex((photo) => isOfItem(photo) && photo.INDEX === Number(clickItem.index));
    pane.show(exact < 0 ? pane.photos().findIndex(isOfItem) : exact);
  }
  return true;
}

export function closeWithoutSamples(): void {
  void VekApiUI.showToast('请先设置方案示意图');
  setTimeout(() => device.windows.close(), 500);
}
