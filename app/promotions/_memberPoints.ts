import { $, type ServerRecord, Vek } from 'core';
import { draw, figure, number, text } from 'kit';
import markup from './_memberPoints.html';

$(document.body).append(markup);

/** Unknown points are shown as "-": a 0 would be wrong. */
const pointsOf = (member: ServerRecord, name: string) => (Vek.isNumber(text(member, name)) ? figure(number(member, name)) : '-');

/** Shows the member without her points. */
export const showMember = (at: string, member: ServerRecord) => draw(at, 'member-points', member);

/** Shows a member with her present points, and with the points of last season if the record has them. */
export function showMemberPoints(at: string, member: ServerRecord): void {
  draw(at, 'member-points', member, () => ({
    hasPoints: '1',
    points: pointsOf(member, 'VIP_SCORE'),
    past: pointsOf(member, 'VIP_SCORE_PAST'),
    hasPast: Vek.isNumber(text(member, 'VIP_SCORE_PAST')) ? '1' : '',
  }));
}
