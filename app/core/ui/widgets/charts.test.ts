/*
 * Draws a line chart and then a map in the same page. The line chart must come first, since a
 * script element for the provinces, once added, could no longer prove that it wasn't needed.
 */
import { expect, test } from '../../../../tools/testing';

test('the provinces are fetched only for a map, and a tap on one names it', async ({ phone }) => {
  const page = await phone.open('html/trial/hello');
  const draw = (option: object) =>
    page.evaluate(async (drawn) => {
      core.$('body').html('<div id="chart" style="height: 300px"></div><p id="tapped"></p>');
      const chart = await core.VekApiUI.createEchartObj('sales', '#chart', drawn as never);
      chart!.on('click', ({ name, value }) => void core.$('#tapped').text(`${name} ${value}`));
      // Longitude 102.7 and latitude 30.6 lie within 四川, so the returned pixels are where the tap
      // must land.
      return chart!.convertToPixel({ seriesIndex: 0 }, [102.7, 30.6]);
    }, option);

  await draw({ xAxis: {}, yAxis: {}, series: [{ type: 'line', data: [[1, 2]] }] });
  await expect(page.locator('script[src*="provinces"]')).toHaveCount(0);

  const [x, y] = await draw({
    visualMap: { max: 100 },
    series: { type: 'map', map: 'china', data: [{ name: '四川', value: 86 }] },
  });
  await page.locator('#chart').click({ position: { x, y } });
  await expect(page.locator('#tapped')).toHaveText('四川 86');
});
