import { use, useEffect, useState } from "react";
import { LoadedContext } from "@/kit/status/loaded";
import { isBeforeOwnChange, ownChangeUnderWay } from "../cache/freshness";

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
  const isRead = () => !record?.isFetching || !isBeforeOwnChange(record.dataUpdatedAt ?? Infinity);
  const isSaved = !!draftPlace || ("id" in initialValues && !!initialValues.id);
  const [isBehind, setBehind] = useState(() => isSaved && (!isRead() || !!ownChangeUnderWay()));
  const awaitsLists = isBehind && isRead();
  useEffect(() => {
    if (awaitsLists) void Promise.resolve(ownChangeUnderWay()).then(() => setBehind(false));
  }, [awaitsLists]);
  return isBehind;
}
