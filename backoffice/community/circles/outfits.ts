// Pictures of whole outfits. A style only has a picture of a single garment.
import { drawGarment } from '../../files/pictures/goods';
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';

function garment(db: Database, styleColorId: string): string {
  const { styleId, colorId } = byId(db.styleColors, styleColorId)!;
  const { classCode } = byId(db.styles, styleId)!;
  const { shape } = db.styleClasses.find(({ code }) => code === classCode)!;
  return drawGarment(shape, byId(db.colors, colorId)!.paint);
}

/** Puts a picture of four garments on the file server, and returns its path. */
export function keepOutfit(db: Database, name: string, styleColorIds: string[]): string {
  const tiles = styleColorIds.map(
    (id, at) =>
      `<svg x="${(at % 2) * 60}" y="${Math.floor(at / 2) * 80}" width="60" height="80" viewBox="0 0 120 160">${
        // The garments share one picture, so each needs its own ids for its shading.
        garment(db, id).replace(/(id="|url\(#)([gs])/g, `$1$2${at}`)
      }</svg>`,
  );
  const path = `Style/Original/outfit-${name}.svg`;
  const picture = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 120 160" width="600" height="800">${tiles.join('')}</svg>`;
  db.files.set(path, { type: 'image/svg+xml', content: Buffer.from(picture) });
  return path;
}
