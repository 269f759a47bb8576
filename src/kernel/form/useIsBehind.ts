import { use, useEffect, useEffectEvent, useState } from "react";
import { LoadedContext } from "@/kit/status/loaded";
import { awaitOwnChange, isBeforeOwnChange, ownChangeUnderWay, pageReading } from "../cache/freshness";
import type { FormOptions } from "./useFormState";

/**
 * Nobody edits a saved record as it was before their own last change, which a slow line has yet to bring: it would show that
 * change undone, and their next save would look like a clash with somebody else's.
 */
export function useIsBehind<Values extends object>(
  { draftPlace, initialValues, now }: Pick<FormOptions<Values>, "draftPlace" | "initialValues" | "now">,
  /** For a dialog, whose page may go on giving it the record as it was at the click. */
  takeSaved?: (saved: Partial<Values>) => void,
): boolean {
  const record = use(LoadedContext)?.query;
  const [isBehind, setBehind] = useState(() => {
    if (!draftPlace && !("id" in initialValues && initialValues.id)) return false;
    // It may have been read by now: a page isn't drawn again for an answer that brings nothing new.
    if (record?.isFetching && isBeforeOwnChange(record.dataUpdatedAt ?? Infinity)) return "unread";
    // A dialog mostly stands beside its list, and can't tell which one it is.
    return !!ownChangeUnderWay() || (!record && !!pageReading.underWay());
  });
  const draw = useEffectEvent((saved?: Partial<Values>) => {
    if (saved) takeSaved?.(saved);
    setBehind(false);
  });
  useEffect(() => {
    if (!isBehind) return;
    if (isBehind === "unread") awaitOwnChange(Promise.resolve(record?.refetch({ cancelRefetch: false })));
    else if (!record) awaitOwnChange(Promise.resolve(pageReading.underWay()));
    void Promise.resolve(ownChangeUnderWay())
      .then(() => (takeSaved && now ? now({ isJustRead: true }) : undefined))
      .then(draw, () => draw());
    // oxlint-disable-next-line react/exhaustive-deps -- asked once
  }, [isBehind]);
  return !!isBehind;
}
