/** Records hold days as yyyy-MM-dd and times as yyyy-MM-dd HH:mm:ss, both in local time. As texts they sort correctly. */

const two = (number: number) => String(number).padStart(2, '0');

export const dayText = (date: Date) => `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`;

export const timeText = (date: Date) =>
  `${dayText(date)} ${two(date.getHours())}:${two(date.getMinutes())}:${two(date.getSeconds())}`;

/** The day `offset` days after today, or before today when `offset` is negative. */
export function day(offset = 0): string {
  const date = new Date();
  return dayText(new Date(date.getFullYear(), date.getMonth(), date.getDate() + offset));
}

export const now = () => timeText(new Date());
