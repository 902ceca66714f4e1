/**
 * Wraps a function that asks. The answer is undefined when the function was called again before it came, so that a late
 * answer never replaces a newer one:
 *
 *     const readLatest = latest(() => request(service, { date }));
 *     const result = await readLatest();
 *     if (result) draw('.list', 'row', rowsOf(result.data));
 */
export function latest<Given extends unknown[], Answer>(
  ask: (...given: Given) => Promise<Answer>,
): (...given: Given) => Promise<Answer | undefined> {
  let calls = 0;
  return async (...given) => {
    const call = ++calls;
    const answer = await ask(...given);
    return call === calls ? answer : undefined;
  };
}
