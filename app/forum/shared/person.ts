/** The author of a text, as a row shows it. Without an id there is no profile to open. */
export interface Person {
  id: string;
  name: string;
  /** The path of the photo, or "". */
  photo: string;
  sex: string;
}
