/** `goal` is the limit for the figure, or if there is `against`, for the figure divided by it. */
export interface Figure {
  name: string;
  value: number;
  unit?: string;
  against?: number;
  goal?: number;
}

export const median = (values: number[]): number => [...values].sort((one, other) => one - other)[values.length >> 1];

export function print({ name, value, unit = 'ms', against, goal }: Figure): void {
  // The figure is rounded before it is compared, so that the result agrees with the printed figure.
  const judged = Number((against ? value / against : value).toFixed(1));
  const words = [
    against && `${judged.toFixed(1)} times`,
    goal && `(goal: at most ${goal})`,
    goal && judged > goal && 'MISSED',
  ].filter(Boolean);
  console.log(`${name.padEnd(52)} ${value.toFixed(1).padStart(8)} ${unit.padEnd(2)} ${words.join(' ')}`);
}
