// Files that head office adds to its display tasks.
import type { Database } from '../../server/database';
import { drawScene } from '../../files/pictures/places';

/** A PDF page with one line, in a font that every PDF reader has for Chinese. */
function pdf(line: string): Buffer {
  // The font's UniGB-UCS2-H encoding reads two-byte codes with the high byte first, while Node
  // writes utf16le with the low byte first, so the bytes are swapped. "A" goes from 4100 to 0041.
  const text = Buffer.from(line, 'utf16le').swap16().toString('hex');
  const content = `BT /F1 28 Tf 60 740 Td <${text}> Tj ET`;
  const objects = [
    '<</Type/Catalog/Pages 2 0 R>>',
    '<</Type/Pages/Kids[3 0 R]/Count 1>>',
    '<</Type/Page/Parent 2 0 R/MediaBox[0 0 595 842]/Contents 4 0 R/Resources<</Font<</F1 5 0 R>>>>>>',
    `<</Length ${content.length}>>stream\n${content}\nendstream`,
    '<</Type/Font/Subtype/Type0/BaseFont/STSong-Light/Encoding/UniGB-UCS2-H/DescendantFonts[6 0 R]>>',
    '<</Type/Font/Subtype/CIDFontType0/BaseFont/STSong-Light/CIDSystemInfo<</Registry(Adobe)/Ordering(GB1)/Supplement 2>>/FontDescriptor 7 0 R>>',
    '<</Type/FontDescriptor/FontName/STSong-Light/Flags 6/FontBBox[-25 -254 1000 880]/ItalicAngle 0/Ascent 880/Descent -120/CapHeight 880/StemV 93>>',
  ];
  // Offsets are taken from string length, which equals bytes only while everything here is ASCII.
  // The Chinese text keeps to that because it is written as hex.
  let file = '%PDF-1.4\n';
  // The offset is noted before the object is appended, so it points at the object's own number.
  const places = objects.map((object, at) => {
    const place = file.length;
    file += `${at + 1} 0 obj${object}endobj\n`;
    return `${String(place).padStart(10, '0')} 00000 n \n`;
  });
  // Each entry must be 20 bytes long, hence the padding and the space before the newline. Entry 0
  // is the free one, so seven objects give a size of 8.
  const table = `xref\n0 ${places.length + 1}\n0000000000 65535 f \n${places.join('')}`;
  return Buffer.from(`${file}${table}trailer<</Size ${places.length + 1}/Root 1 0 R>>\nstartxref\n${file.length}\n%%EOF\n`);
}

const scene = (path: string) =>
  Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 160 120" width="800" height="600">${drawScene(path)}</svg>`);

/** Puts these attachments on the file server. */
export function keepGuides(db: Database, paths: string[]): void {
  for (const path of paths) {
    // For example, "guides/shopfront/陈列手册.pdf" prints "shopfront：陈列手册".
    const file = path.endsWith('.pdf')
      ? { type: 'application/pdf', content: pdf(path.split('/').slice(1).join('：').replace('.pdf', '')) }
      : { type: 'image/svg+xml', content: scene(path) };
    db.files.set(`Attachment/${path}`, file);
  }
}
