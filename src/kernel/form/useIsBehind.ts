import { use, useEffect, useState } from "react";
import { LoadedContext } from "@/kit/status/loaded";
import { awaitOwnChange, isBeforeOwnChange, ownChangeUnderWay } from "../cache/freshness";

/**
 * Nobody edits a saved record as it was before their own last change, which a slow line has yet to bring: it would show that
 * change undone, and their next save would look like a clash with somebody else's.
 */
export function useIsBehind({
  draftPlace,
  initialValues,
}: {
  draftPlace?: string | null;
  initialValues: object;
}): boolean {
  const record = use(LoadedContext)?.query;
  const [isBehind, setBehind] = useState(() => {
    if (!draftPlace && !("id" in initialValues && initialValues.id)) return false;
    // It may have been read by now: a page isn't drawn again for an answer that brings nothing new.
    if (record?.isFetching && isBeforeOwnChange(record.dataUpdatedAt ?? Infinity)) return "unread";
    return !!ownChangeUnderWay();
  });
  useEffect(() => {
    if (!isBehind) return;
    if (isBehind === "unread") awaitOwnChange(Promise.resolve(record?.refetch({ cancelRefetch: false })));
    void Promise.resolve(ownChangeUnderWay()).then(() => setBehind(false));
    // oxlint-disable-next-line react/exhaustive-deps -- asked once
  }, [isBehind]);
  return !!isBehind;
}
