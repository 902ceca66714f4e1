/** Who wrote something, as a row shows it. Without an id nobody can look at the profile. */
export interface Person {
  id: string;
  name: string;
  /** Path of the photo, or "". */
  photo: string;
  sex: string;
}
