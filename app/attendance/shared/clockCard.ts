// The style of the card is in clockCard.css, which the page's style sheet imports.
import { $, Dates, getLocation, html, type ServerRecord, Vek, VekApiUI } from 'core';
import { covered, failureBlock, latest, noteDay, onNewDay, recordOf, request, text } from 'kit';
import markup from './clockCard.html';
import { distanceText, isWithin, limitText, readDistance } from './distance';
import { staticMap } from './staticMap';

export type Position = NonNullable<Awaited<ReturnType<typeof getLocation>>>;

interface ClockCardOptions {
  /** The distance within which a clock is normal, in metres. */
  limit: number;
  /** The hint's words for a greater distance, such as "为异常". */
  beyond: string;
  /** Takes `params` and the phone's position, and answers the site with its `distances`. */
  service: string;
  params: ServerRecord;
  /** Shown when the service fails. */
  failure: string;
  /** The label before the site's address, and the field that has the address. */
  address: [name: string, field: string];
  /** Nothing waits for the phone's address. Without this option, a position without an address counts as none. */
  goesWithoutAddress?: boolean;
  /** The number of decimals for the phone's coordinates. Without it they are shown as they come. */
  decimals?: number;
  /** Called with each answer about a site that has a position. */
  onSite?: (site: ServerRecord) => void;
  /** Called when the site has no position. */
  onNoPosition: () => unknown;
}

interface ClockCard {
  /** Finds the phone and shows where it is. Undefined after a failure, which is shown. */
  doGetLocation(): Promise<Position | undefined>;
  /** Also asks for the site, and answers how many metres away it is. Undefined when the distance isn't known, which is shown. */
  doGetDepotInfo(onNoPosition?: () => unknown): Promise<number | undefined>;
  /** The distance for a clock: the one that shows if it is normal. Otherwise the user may have come nearer since, so it is found anew. */
  findDistance(onNoPosition?: () => unknown): Promise<number | undefined>;
}

function setTimeInfo(card: JQuery): void {
  const now = new Date();
  card.find('.clock-date').text(Dates.format(now, 'M月d日 EEE'));
  card.find('.clock-hour').text(Dates.format(now, 'HH'));
  card.find('.clock-minute').text(Dates.format(now, 'mm'));
  card.find('.clock-colon').toggleClass('dim');
  // If the user keeps the page open past midnight, he must not clock by yesterday's times.
  noteDay();
}

/**
 * Fills the page's `<div class="card clock-card">` with the time, a store or an office on its map, and the phone's distance from
 * it. If the card holds an element already, such as a button, that stands beside the time.
 */
export function createClockCard(options: ClockCardOptions): ClockCard {
  const { limit, decimals, address } = options;
  const card = $('.clock-card');
  /** The metres to the site when it was last asked for. */
  let distance: number | undefined;
  const isNormal = () => distance !== undefined && isWithin(distance, limit);
  const own = card.children().detach();
  card.html(markup).find('.clock-face').append(own);
  card.find('.site-name').text(address[0]);
  card.find('.distance-hint').text(`位置偏差大于${limitText(limit)}${options.beyond}`);
  const retry = () => covered(doGetDepotInfo());
  card.find('.position').on('click', () => void (card.children('.load-more').length ? retry() : doGetLocation()));
  setTimeInfo(card);
  setInterval(() => setTimeInfo(card), 1000);
  // Whoever was at the site yesterday may be anywhere today.
  onNewDay(() => {
    distance = undefined;
    card.find('.distance').empty();
    void doGetDepotInfo();
  });

  function fail(msg: string): undefined {
    void VekApiUI.showToast(msg);
    card.children('.load-more').remove();
    card.append(failureBlock('load-more', { msg }, retry));
    return undefined;
  }

  async function showAddress({ lon: longitude, lat: latitude }: Position): Promise<void> {
    const found = await device.location.address({ longitude, latitude });
    if (found.ok) card.find('.position-address').text(found.address);
    else void VekApiUI.showToast('获取位置信息失败');
  }

  async function doGetLocation(): Promise<Position | undefined> {
    card.find('.position').addClass('loading');
    const position = await getLocation(null, () => {}, options.goesWithoutAddress);
    card.find('.position').removeClass('loading');
    if (!position) return fail('定位失败');
    const [lon, lat] = [position.lon, position.lat].map((one) => (decimals ? Vek.getFloatValue(one, decimals) : one));
    card.find('.position-address').text(position.address);
    card.find('.position-figures').html(html`<span>经度:${lon}</span><span>纬度:${lat}</span>`);
    if (options.goesWithoutAddress) void showAddress(position);
    return position;
  }

  function showSite(site: ServerRecord): void {
    card.children('.load-more').remove();
    card.find('.site-address').text(text(site, address[1]));
    card.find('.site-map').html(staticMap(text(site, 'loc_x'), text(site, 'loc_y')));
    const isOff = distance === undefined || distance > limit;
    const mark = isOff ? html`<i class="tag danger">异常</i>` : isNormal() && html`<i class="tag success">正常</i>`;
    card.find('.distance').html(html`${distance === undefined ? '-' : distanceText(distance)}${mark}`);
  }

  const readSite = latest(async () => {
    const position = await doGetLocation();
    return position && request(options.service, { ...options.params, loc_x: position.lon, loc_y: position.lat });
  });

  async function doGetDepotInfo(onNoPosition = options.onNoPosition): Promise<number | undefined> {
    const result = await readSite();
    if (!result) return undefined;
    // Only an answer of the server can say that there is no site.
    if (!result.success) return fail((result.unanswered && result.msg) || options.failure);
    const site = recordOf(result.data) ?? {};
    distance = readDistance(text(site, 'distances'));
    showSite(site);
    if (distance === undefined) void onNoPosition();
    else options.onSite?.(site);
    return distance;
  }

  return {
    doGetLocation,
    doGetDepotInfo,
    findDistance: async (onNoPosition) => (isNormal() ? distance : covered(doGetDepotInfo(onNoPosition))),
  };
}
