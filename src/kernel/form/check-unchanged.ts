import type { FetchQueryOptions, QueryKey } from "@tanstack/react-query";
import { versionConflict } from "../api/failures";
import { queryClient } from "../cache/query-client";
import { fingerprint, notLongerThanUsual } from "./useWrite";

/**
 * For an act that binds somebody or costs money, where the server takes no version with it: reads the record again
 * first. Where what the user goes by, such as a total, isn't as they have `seen` it, they look again, and nothing is sent.
 * `goesBy` gives undefined for what a list may have left out: that isn't compared.
 */
export async function checkUnchanged<Seen, Row extends Seen, Key extends QueryKey>(
  query: FetchQueryOptions<Row, Error, Row, Key>,
  seen: Seen,
  goesBy: (row: Seen) => unknown[],
): Promise<void> {
  // What can't be read is the server's to refuse.
  const reading = queryClient.fetchQuery({ ...query, staleTime: 0 }).catch(() => undefined);
  const now = await notLongerThanUsual(reading);
  const known = goesBy(seen);
  const hasChanged = (value: unknown, place: number) =>
    known[place] !== undefined && fingerprint(value) !== fingerprint(known[place]);
  if (now && goesBy(now).some(hasChanged)) throw Object.assign(versionConflict({}), { isUnsent: true });
}
