import { $, Brel, definePage, html } from 'core';
import { answer, close, leave, openPopUp } from '../../_opener';

const { title, regions, chosen, levels } = device.page.params;
type Regions = NonNullable<typeof arrCity>;

/** Asks for a province, a city and a district. Each wheel offers what lies in the choice of the wheel before it. */
export const page = definePage({
  ready() {
    openPopUp();
    $('.sheet-title').text(title);
    $('.wheels').html(html`${Array(levels).fill(html`<div class="wheel"></div>`)}`);
    if (regions) page.fill(0, regions);
    else void Brel.loadScript(['script/site_data_address.js'], () => page.fill(0, arrCity));
  },

  fill(level: number, list: Regions = []) {
    if (level === levels) return;
    const turn = (index: number) => {
      chosen[level] = list[index]?.name ?? '';
      page.fill(level + 1, list[index]?.sub);
    };
    const index = Math.max(
      0,
      list.findIndex(({ name }) => name === chosen[level]),
    );
    $('.wheel')
      .eq(level)
      .wheel(
        list.map(({ name }) => name),
        index,
        turn,
      );
    turn(index);
  },

  close,
  leave,
  confirm: () => answer(chosen),
});
