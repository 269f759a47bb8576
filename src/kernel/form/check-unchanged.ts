import type { FetchQueryOptions, QueryKey } from "@tanstack/react-query";
import { isNetworkFailure, versionConflict } from "../api/failures";
import { queryClient } from "../cache/query-client";
import { fingerprint, notLongerThanUsual } from "./useWrite";

/**
 * Waits for what is read again before an act is sent. While the server can't be reached, nothing is. Where it answers
 * without the record, which may be gone, not theirs to read or too much for it, it decides by itself. An urgent act, such
 * as a show's cue, doesn't wait for a bad line.
 */
export const lookBefore = <Answer>(reading: Promise<Answer>, isUrgent: boolean): Promise<Answer | undefined> =>
  isUrgent
    ? notLongerThanUsual(reading.catch(() => undefined))
    : reading.catch((failure: unknown) => {
        if (!isNetworkFailure(failure)) return undefined;
        throw Object.assign(failure as Error, { isUnsent: true });
      });

/**
 * For an act that binds somebody or costs money, where the server takes no version with it: reads the record again
 * first. Where what the user goes by, such as a total, isn't as they have `seen` it, they look again, and nothing is sent.
 * `goesBy` gives undefined for what a list may have left out: that isn't compared.
 */
export async function checkUnchanged<Seen, Row extends Seen, Key extends QueryKey>(
  query: FetchQueryOptions<Row, Error, Row, Key>,
  seen: Seen,
  goesBy: (row: Seen) => unknown[],
  { isUrgent = false } = {},
): Promise<void> {
  // Whoever waits hears of a failure soon, and can try again.
  const now = await lookBefore(queryClient.fetchQuery({ ...query, staleTime: 0, retry: false }), isUrgent);
  const known = goesBy(seen);
  const hasChanged = (value: unknown, place: number) =>
    known[place] !== undefined && fingerprint(value) !== fingerprint(known[place]);
  if (now && goesBy(now).some(hasChanged)) throw versionConflict({});
}
