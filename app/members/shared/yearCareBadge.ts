import { VekApi } from 'core';

/** Asks how many steps of a member's 365 care are still open; undefined when the server doesn't answer that. */
export async function countYearCare(vipId: string): Promise<number | undefined> {
  const { DEPARTID: depotId, USERID: userId } = VekApi.getLoginUser();
  const { success, unanswered, data } = await VekApi.microservice(
    'mira-service-mobile/api/mobile/vip365/index/vip/count',
    { method_type: 'POST', content_type: 'application/json', depotId, vipId, userId },
    null,
    false,
  );
  return success && !unanswered ? VekApi.getFloatValue(data) : undefined;
}

const badgeIn = (grid: JQuery) => grid.find('[type="full_service"] .menu-num');

/** Shows the count on the 365 tile of a grid of operations. An unknown count must not look as if there were nothing to do. */
export function drawYearCareBadge(grid: JQuery, count: number | undefined): void {
  badgeIn(grid).text(count === undefined ? '?' : count > 0 ? count : '');
}

/**
 * Asks for the count and shows it, for a grid that is drawn already. By the time the answer comes, the grid may be for another
 * member.
 */
export async function showYearCareBadge(grid: JQuery, vipId: string): Promise<void> {
  const asked = countYearCare(vipId);
  drawYearCareBadge(grid.data('yearCare', asked), 0);
  const count = await asked;
  if (grid.data('yearCare') === asked) drawYearCareBadge(grid, count);
}
