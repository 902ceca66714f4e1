/** `goal` holds for the figure, or for how many times `against` it is. */
export interface Figure {
  name: string;
  value: number;
  unit?: string;
  against?: number;
  goal?: number;
}

export const median = (values: number[]): number => [...values].sort((one, other) => one - other)[values.length >> 1];

export function print({ name, value, unit = 'ms', against, goal }: Figure): void {
  // A figure is judged as it is shown.
  const judged = Number((against ? value / against : value).toFixed(1));
  const words = [
    against && `${judged.toFixed(1)} times`,
    goal && `(goal: at most ${goal})`,
    goal && judged > goal && 'MISSED',
  ].filter(Boolean);
  console.log(`${name.padEnd(52)} ${value.toFixed(1).padStart(8)} ${unit.padEnd(2)} ${words.join(' ')}`);
}
