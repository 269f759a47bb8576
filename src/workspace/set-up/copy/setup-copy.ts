import { keepPreviousData, queryOptions } from "@tanstack/react-query";
import { useEffect, useEffectEvent } from "react";
import { listOrNone } from "@/kernel/api/fallback-fields";
import { dictionary, flag, id, mainList, number, optional, record, text, type Infer } from "@/kernel/api/record";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { refreshEvent } from "@/kernel/cache/refresh";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { tabStorage } from "@/kit/browser/stored";

/** An event whose set-up can be copied. */
const SetupCopySource = record({
  eventId: id,
  name: text,
  startsOn: optional(text),
  venueName: optional(text),
  /** It looks like the last edition. */
  suggested: flag,
});

const SetupCopyPart = record({
  key: id,
  label: text,
  /** How many things it would add, and how many the event has already. */
  copy: number,
  kept: number,
  mode: text,
  examples: listOrNone(text),
  /** Why it can't be copied. */
  unavailable: optional(text),
  /** How many things stay behind, by reason. */
  leftOut: dictionary(number),
});

const SetupCopyPreview = record({ name: text, shiftDays: optional(number), parts: mainList(SetupCopyPart) });

export const SetupCopyRun = record({
  id,
  status: text,
  errorCode: optional(text),
  allowedActions: record({ copyAgain: flag }),
  parts: listOrNone(
    record({ key: id, label: text, status: text, copied: number, kept: number, errorCode: optional(text) }),
  ),
});

type SetupCopySource = Infer<typeof SetupCopySource>;
export type SetupCopyPart = Infer<typeof SetupCopyPart>;
export type SetupCopyRun = Infer<typeof SetupCopyRun>;

export const copyPath = (eventId: string) => `event/${eventId}/workspace/setup-copy`;

export const copySourcesQuery = (eventId: string, search = "") =>
  queryOptions({
    ...listQuery({ path: `${copyPath(eventId)}/sources`, of: SetupCopySource, params: { search } }),
    placeholderData: keepPreviousData,
  });

export const copyPreviewQuery = (eventId: string, fromEventId: string) =>
  recordQuery({
    path: `${copyPath(eventId)}/preview`,
    of: SetupCopyPreview,
    params: { from_event_id: fromEventId },
  });

const ENDS = ["done", "partly_done", "failed", "cancelled", "canceled", "stopped"];
export const isCopying = ({ status }: SetupCopyRun): boolean => !ENDS.includes(status);

/** The copy that this tab has started last: a reload finds it again. */
const keyOf = (eventId: string) => `setup-copy:${eventId}`;
export const startedRun = (eventId: string): string | null => tabStorage.read(keyOf(eventId));
export const rememberRun = (eventId: string, runId: string): void => void tabStorage.write(keyOf(eventId), runId);
export const forgetRun = (eventId: string): void => tabStorage.remove(keyOf(eventId));

/** Follows a copy to its end, after which the event's records are read again. */
export function useSetupCopyRun(eventId: string, runId: string | null) {
  const query = recordQuery({ path: `${copyPath(eventId)}/runs/${runId}`, of: SetupCopyRun });
  const run = usePolledQuery({ ...query, enabled: !!runId }, { isBusy: isCopying });
  const finish = useEffectEvent(() => {
    forgetRun(eventId);
    void refreshEvent(eventId);
  });
  const isFinished = !!run.data && !isCopying(run.data);
  useEffect(() => {
    if (isFinished) finish();
  }, [isFinished, runId]);
  return run;
}
