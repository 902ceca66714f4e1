/**
 * The choices in the side panel. The phone's server returns them for `GET /demo?edition=…`; without that answer the
 * panel has fewer choices.
 */
export interface Demo {
  editions: { code: string; name: string }[];
  /** The texts and secrets on the phone after this user has logged in. */
  users: { name: string; note?: string; store: Record<string, string>; secrets?: Record<string, string> }[];
  /** The codes that can be held in front of the scanner. */
  codes: { name: string; code: string }[];
  /** The places where the phone can be, in addition to the usual ones. */
  places: { name: string; longitude: number; latitude: number }[];
}

const nothing: Demo = { editions: [], users: [], codes: [], places: [] };

export async function loadDemo(edition: string): Promise<Demo> {
  const answer = await fetch(`/demo?edition=${edition}`).catch(() => null);
  if (!answer?.ok) return nothing;
  return { ...nothing, ...(await answer.json().catch(() => ({}))) };
}
