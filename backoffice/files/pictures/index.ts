/*
 * Turns a picture's path into a drawing. `draw` takes the folder and the record's id from the
 * path, and `kinds` gives the folder's field size and the function that looks up the record and
 * draws it. That function returns only the inner elements, which `draw` then wraps in an svg
 * element of the wanted size.
 */
import type { Database } from '../../server/database';
import { byId } from '../../server/lookup';
import { drawGarment } from './goods';
import { drawPaper } from './papers';
import { drawPerson } from './people';
import { drawBrand, drawScene, drawStore } from './places';
import { drawTopic } from './topics';

/**
 * Only the years are compared, so a birthday late in the year already counts in January.
 */
const age = (birthday: string) => new Date().getFullYear() - Number(birthday.slice(0, 4));

/** How to draw the pictures of each folder: width, height, and the function that draws a picture from the file's name. */
const kinds = new Map<string, [width: number, height: number, draw: (db: Database, id: string) => string | undefined]>(
  Object.entries({
    Style: [
      120,
      160,
      (db, id) => {
        const styleColor = byId(db.styleColors, id);
        // An id that isn't a coloured style is drawn as paper instead of being given up.
        if (!styleColor) return drawPaper(id);
        const style = styleColor && byId(db.styles, styleColor.styleId)!;
        return (
          style &&
          drawGarment(
            db.styleClasses.find(({ code }) => code === style.classCode)!.shape,
            byId(db.colors, styleColor.colorId)!.paint,
          )
        );
      },
    ],
    User: [
      96,
      96,
      (db, id) => {
        const user = byId(db.users, id);
        return user ? drawPerson(id, user.sex, age(user.birthday)) : drawTopic(id);
      },
    ],
    VIP: [
      96,
      96,
      (db, id) => {
        const member = byId(db.members, id);
        // Unlike for users there is no substitute picture here: an unknown member gives undefined,
        // which `draw` passes on.
        return member && drawPerson(id, member.sex, age(member.birthday));
      },
    ],
    Department: [
      160,
      120,
      (db, id) => {
        const store = byId(db.stores, id);
        return store && drawStore(id, store.name);
      },
    ],
    Brand: [
      96,
      96,
      (db, id) => {
        const brand = byId(db.brands, id);
        return brand && drawBrand(id, brand.name);
      },
    ],
    DepotDisplay: [160, 120, (_db, id) => drawScene(id)],
    Attachment: [160, 120, (_db, id) => drawScene(id)],
  }),
);

/**
 * Draws the picture for a path such as "User/3001.svg"; undefined when no record has such a picture. `size` is the folder of
 * another size, such as "48x60".
 */
export function draw(db: Database, path: string, size?: string): string | undefined {
  // "Style/Original/12.svg" and "Style/12.svg" both give folder "Style" and id "12". A path of
  // another form leaves all three undefined, so no drawing function is found and the result is
  // undefined.
  const [, folder, id] = /^(\w+)\/(?:Original\/)?([\w-]+)\.svg$/.exec(path) ?? [];
  const [width, height, drawing] = kinds.get(folder ?? '') ?? [];
  const content = drawing?.(db, id!);
  if (!content) return undefined;
  // Without a size the field is enlarged five times, 120 by 160 to 600 by 800. With "48x60" the
  // proportions differ, so the drawing is scaled to 48 by 64 and "slice" crops the extra height.
  const [wide, high] = size ? size.split('x') : [width! * 5, height! * 5];
  return `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 ${width} ${height}" width="${wide}" height="${high}" preserveAspectRatio="xMidYMid slice">${content}</svg>`;
}
