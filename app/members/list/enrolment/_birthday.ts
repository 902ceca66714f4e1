import { form, today } from 'kit';

/** Puts a day, "yyyy-MM-dd", into a row of the form. */
export const fillBirthday = (name: string, day: string): void =>
  form.fill(name, day, day.replace(/^(\d+)-(\d+)-(\d+)$/, '$1年$2月$3日'));

/** Asks for the birthday. In an empty row the picker begins at `date`, or at today. */
export async function chooseBirthday(name: string, date?: string): Promise<void> {
  const enddate = today();
  const choice = await form.chooseDate(name, { date: date ?? enddate, enddate });
  if (choice) fillBirthday(name, choice.date);
}
