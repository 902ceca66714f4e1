import { $, type ServerRecord, Vek } from 'core';
import { draw, figure, number, text } from 'kit';
import markup from './_memberPoints.html';

$(document.body).append(markup);

/** What is unknown is no 0. */
const pointsOf = (member: ServerRecord, name: string) => (Vek.isNumber(text(member, name)) ? figure(number(member, name)) : '-');

/** Shows who the member is. */
export const showMember = (at: string, member: ServerRecord) => draw(at, 'member-points', member);

/** Shows a member with her points of now and of last season, which not every list tells. */
export function showMemberPoints(at: string, member: ServerRecord): void {
  draw(at, 'member-points', member, () => ({
    hasPoints: '1',
    points: pointsOf(member, 'VIP_SCORE'),
    past: pointsOf(member, 'VIP_SCORE_PAST'),
    hasPast: Vek.isNumber(text(member, 'VIP_SCORE_PAST')) ? '1' : '',
  }));
}
