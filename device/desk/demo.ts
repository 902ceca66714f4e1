/**
 * What the side panel offers, answered by `GET /demo?edition=…` of the server that stands behind the phone. Without such
 * an answer the panel offers less.
 */
export interface Demo {
  editions: { code: string; name: string }[];
  /** What the phone holds when this user has signed in. */
  users: { name: string; note?: string; store: Record<string, string>; secrets?: Record<string, string> }[];
  /** Codes to hold before the scanner. */
  codes: { name: string; code: string }[];
  /** Places to be at, beside those that every phone knows. */
  places: { name: string; longitude: number; latitude: number }[];
}

const nothing: Demo = { editions: [], users: [], codes: [], places: [] };

export async function loadDemo(edition: string): Promise<Demo> {
  const answer = await fetch(`/demo?edition=${edition}`).catch(() => null);
  if (!answer?.ok) return nothing;
  return { ...nothing, ...(await answer.json().catch(() => ({}))) };
}
