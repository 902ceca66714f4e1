import { $, type ServerRecord, Vek } from 'core';
import { draw, number, text } from 'kit';
import markup from './_memberPoints.html';

$(document.body).append(markup);

/** What is unknown is no 0. */
const pointsOf = (member: ServerRecord, name: string) => (Vek.isNumber(text(member, name)) ? number(member, name) : '-');

/** Shows a member with her points of now and of last season, which not every list tells. */
export function showMemberPoints(at: string, member: ServerRecord): void {
  draw(at, 'member-points', member, () => ({
    points: pointsOf(member, 'VIP_SCORE'),
    past: pointsOf(member, 'VIP_SCORE_PAST'),
    hasPast: Vek.isNumber(text(member, 'VIP_SCORE_PAST')) ? '1' : '',
  }));
}
