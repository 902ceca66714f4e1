/*
 * Draws a garment as SVG from a shape and a colour. `drawGarment` takes the outline and details of
 * the shape from `garments` and uses `lightness` to choose a background and a line colour that
 * stand out from the paint. The result has no svg element around it; `draw` in `index.ts` adds
 * that, with the same field of 120 by 160. The ids of its gradients are fixed, so each garment
 * needs a document of its own.
 */
import type { StyleClass } from '../../goods/tables/goods';

/**
 * Shared by the shirt and the knit. The knit swaps the text "L60 40L" for a curve to get a round
 * neck, so that piece must stay as it is written here; otherwise the replacement silently does
 * nothing.
 */
const sleeves = 'M44 32L60 40L76 32L94 42L103 104L91 107L83 68L84 126Q60 130 36 126L37 68L29 107L17 104L26 42Z';
/**
 * Shared by the coat and the down jacket. The jacket raises the hem by 18 by replacing the texts
 * "140" and "144" with "122" and "126", so no other coordinate here may contain these digits.
 */
const long = 'M44 26L60 34L76 26L94 36L104 100L92 103L85 64L90 140Q60 144 30 140L35 64L28 103L16 100L26 36Z';

/** Outline and details of each garment, in a field of 120 by 160. The details are drawn as dark, half-transparent lines. */
const garments: Record<StyleClass['shape'], { outline: string; lines: string; parts?: string }> = {
  top: {
    outline: 'M43 36Q60 48 77 36L101 50L92 76L82 70L83 124Q60 128 37 124L38 70L28 76L19 50Z',
    lines: 'M43 36Q60 54 77 36M38 70L38 62M82 70L82 62M37 120Q60 124 83 120',
  },
  shirt: {
    outline: sleeves,
    lines: 'M60 42V128M37 68V60M83 68V60M18 98L30 101M102 98L90 101M66 70H77V82Q71 86 66 82Z',
    parts:
      '<path d="M44 32L60 42L52 54ZM76 32L60 42L68 54Z" fill="#fff" fill-opacity=".35" stroke="#000" stroke-opacity=".25"/><g fill="#fff" fill-opacity=".8"><circle cx="60" cy="62" r="1.3"/><circle cx="60" cy="78" r="1.3"/><circle cx="60" cy="94" r="1.3"/><circle cx="60" cy="110" r="1.3"/></g>',
  },
  knit: {
    outline: sleeves.replace('L60 40L', 'Q60 48 '),
    lines: 'M44 32Q60 54 76 32M36 120Q60 124 84 120M18 98L30 101M102 98L90 101M46 62V118M53 64V119M60 65V120M67 64V119M74 62V118',
  },
  coat: {
    outline: long,
    lines: 'M60 62V142M35 84Q60 88 86 84M34 91Q60 95 87 91M40 106H52M68 106H80M35 64V56M85 64V56',
    parts:
      '<path d="M44 26L60 62L50 66L40 42ZM76 26L60 62L70 66L80 42Z" fill="#fff" fill-opacity=".18" stroke="#000" stroke-opacity=".25"/><g fill="#000" fill-opacity=".4"><circle cx="54" cy="76" r="1.6"/><circle cx="66" cy="76" r="1.6"/><circle cx="54" cy="100" r="1.6"/><circle cx="66" cy="100" r="1.6"/></g>',
  },
  down: {
    outline: `${long.replaceAll('140', '122').replace('144', '126')}M44 28Q60 8 76 28Q68 40 60 40Q52 40 44 28Z`,
    lines:
      'M60 36V124M34 52Q60 58 86 52M35 66Q60 72 85 66M35 80Q60 86 86 80M34 94Q60 100 87 94M33 108Q60 114 88 108M22 62L33 66M19 80L31 84M98 62L87 66M101 80L89 84',
    parts: '<path d="M44 26Q60 8 76 26Q68 38 60 38Q52 38 44 26Z" fill="#000" fill-opacity=".16"/>',
  },
  dress: {
    outline: 'M46 26Q60 42 74 26L86 34L78 66Q75 73 77 78L100 138Q60 150 20 138L43 78Q45 73 42 66L34 34Z',
    lines: 'M44 72Q60 77 76 72M43 78Q60 83 77 78M52 84L42 142M60 85V144M68 84L78 142',
  },
  trousers: {
    outline: 'M38 28H82L91 138Q80 141 69 138L60 66L51 138Q40 141 29 138Z',
    lines: 'M37 36H83M60 36V66M40 37Q42 48 37 52M80 37Q78 48 83 52M45 60L41 134M75 60L79 134M52 28V36M68 28V36',
  },
  skirt: {
    outline: 'M42 42H78L100 122Q60 134 20 122Z',
    lines: 'M40 50H80M50 51L38 126M60 51V128M70 51L82 126',
  },
  bag: {
    outline: 'M28 70H92L98 122Q60 130 22 122Z',
    lines: 'M28 70Q60 104 92 70M56 88H64V96H56Z',
    parts: '<path d="M42 70Q42 36 60 36Q78 36 78 70" fill="none" stroke="#5b4636" stroke-width="4"/>',
  },
  scarf: {
    outline: 'M36 40Q60 62 84 40L90 58Q76 74 70 74L80 132H62L58 76Q40 72 30 58Z',
    lines: 'M34 50Q60 74 86 50M63 84L66 132M66 76L72 132M62 124H79M64 132V140M70 132V140M76 132V140',
  },
  hat: {
    outline: 'M40 62Q60 48 80 62L86 92L102 108Q60 126 18 108L34 92Z',
    lines: 'M34 92Q60 102 86 92M36 86Q60 96 84 86M24 106Q60 120 96 106',
  },
};

/** How light a colour is, 0 to 255. */
const lightness = (paint: string) =>
  [0.3, 0.59, 0.11].reduce((sum, share, at) => sum + share * parseInt(paint.slice(1 + at * 2, 3 + at * 2), 16), 0);

/** A garment in its colour, on a background that contrasts with it. */
export function drawGarment(shape: StyleClass['shape'], paint: string): string {
  // Most shapes have no `parts`. Without the default, the word "undefined" would end up in the
  // drawing.
  const { outline, lines, parts = '' } = garments[shape];
  // The paint must be written as "#rrggbb", because `lightness` reads two hex digits for each
  // channel. "#c0c0c0" gives 192 and so the darker background, "#808080" gives 128 and the lighter
  // one.
  const ground = lightness(paint) > 185 ? ['#dfd6c8', '#d2c6b5'] : ['#efebe4', '#e2dcd2'];
  // Later elements cover earlier ones, so the order matters: background, shadow on the floor,
  // garment in its colour, the same outline again with light and shade, then the lines and parts.
  // Lines are white on paints darker than 70, such as "#404040" with 64, where black ones would
  // hardly show.
  return `<linearGradient id="g" x2="0" y2="1"><stop stop-color="${ground[0]}"/><stop offset="1" stop-color="${ground[1]}"/></linearGradient>
<linearGradient id="s"><stop stop-color="#fff" stop-opacity=".16"/><stop offset=".55" stop-opacity="0"/><stop offset="1" stop-opacity=".14"/></linearGradient>
<path fill="url(#g)" d="M0 0H120V160H0Z"/><ellipse cx="60" cy="148" rx="36" ry="4" opacity=".08"/>
<g stroke-linejoin="round"><path d="${outline}" fill="${paint}" stroke="#000" stroke-opacity=".22"/><path d="${outline}" fill="url(#s)"/>
<path d="${lines}" fill="none" stroke="${lightness(paint) < 70 ? '#fff' : '#000'}" stroke-opacity=".22" stroke-linecap="round"/>${parts}</g>`;
}
