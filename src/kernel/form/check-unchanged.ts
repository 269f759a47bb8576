import type { FetchQueryOptions, QueryKey } from "@tanstack/react-query";
import { ClientError } from "../api/api-client";
import { isPassingFailure, versionConflict } from "../api/failures";
import { queryClient } from "../cache/query-client";
import { fingerprint, notLongerThanUsual } from "./useWrite";

/**
 * Waits for what is read again before an act is sent. While the server can't be reached, nothing is; what is gone, or
 * theirs to change but not to read, it refuses itself. An urgent act, such as a show's cue, doesn't wait for a bad line.
 */
export const lookBefore = <Answer>(reading: Promise<Answer>, isUrgent: boolean): Promise<Answer | undefined> =>
  isUrgent
    ? notLongerThanUsual(reading.catch(() => undefined))
    : reading.catch((failure: unknown) => {
        if (!(failure instanceof ClientError && isPassingFailure(failure))) return undefined;
        throw Object.assign(failure, { isUnsent: true });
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
