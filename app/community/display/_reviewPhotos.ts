// The photos and videos that a reviewer adds to the items of a report.
import { $, getPhotoOrVideo, loadImageUrl, type RequestResult, type ServerRecord } from 'core';
import { recordOf, rowsOf, save, text } from 'kit';
import { elementOf } from './_items';
import { addTile, type DisplayMedia, goesOn, mediaTile, recount, removableTile, uploadMedium } from './_media';
import { type DisplayPlanItem, displayService, partOf, undisturbed } from './_report';

interface ReviewPhotos {
  /** Adds an uploaded file to the review. */
  send: (medium: DisplayMedia, url: string) => Promise<RequestResult | undefined>;
  /** Called when the server has a file but hasn't sent its record. */
  refresh: () => unknown;
}

const maxFilesOfItem = 3;

export function reviewPhotos({ send, refresh }: ReviewPhotos) {
  /** Files that could not be saved. They are kept here because the items are drawn anew whenever the report is read. */
  const unsent = new Set<DisplayMedia>();

  const unsentTile = (medium: DisplayMedia): JQuery =>
    mediaTile(medium).addClass('failed').attr({ tap: 'removeFile', 'aria-label': '上传失败' });

  async function add(item: DisplayPlanItem, place: JQuery): Promise<void> {
    const taken = await getPhotoOrVideo({ quality: 100 }, null, 'all');
    if (!taken) return;
    const medium = { itemId: text(item, 'itemId'), type: taken.mediaType === 'video' ? '1' : '0', url: taken.path };
    const tile = mediaTile(medium).addClass('loading');
    addTile(place, tile, maxFilesOfItem);
    loadImageUrl(tile);
    const hasFailed = place.children('.failed').length > 0;
    const url = await uploadMedium(taken.path);
    const saved = url && (!hasFailed || (await goesOn())) ? await send(medium, url) : undefined;
    // A photo that the server doesn't have is marked as failed.
    if (!saved) unsent.add(medium);
    const stored = recordOf(partOf(saved?.data, 'addEftImg'));
    if (saved && !stored) return void refresh();
    const shown = stored ? removableTile(stored) : unsentTile(medium);
    tile.replaceWith(shown);
    loadImageUrl(shown);
  }

  function removeFile(medium: DisplayMedia, tile: HTMLElement): void {
    unsent.delete(medium);
    const place = $(tile).parent();
    tile.remove();
    recount(place, maxFilesOfItem);
  }

  return {
    /** Adds the tiles to the item's review. */
    draw(item: DisplayPlanItem, review: ServerRecord): void {
      const place = elementOf(item).find('.review > .photoes');
      for (const medium of rowsOf(partOf(review, 'reviewItemEftImg'))) addTile(place, removableTile(medium), maxFilesOfItem);
      for (const medium of unsent)
        if (text(medium, 'itemId') === text(item, 'itemId')) addTile(place, unsentTile(medium), maxFilesOfItem);
    },

    forget: () => unsent.clear(),

    /** The functions for the taps in every review. */
    taps: {
      onAddBtn: (item: DisplayPlanItem, adder: HTMLElement) => undisturbed(add(item, $(adder).parent())),

      removeFile,

      async onDel(medium: DisplayMedia, cross: HTMLElement) {
        const deleted = await undisturbed(
          save({
            service: displayService('deleteDisplayTaskReviewImgOrVideoByEffectId'),
            params: { effectId: text(medium, 'effectId') },
            done: '删除成功',
            failed: '删除失败',
            repeatable: true,
          }),
        );
        if (deleted) removeFile(medium, $(cross).closest('.photo')[0]!);
      },
    },
  };
}
