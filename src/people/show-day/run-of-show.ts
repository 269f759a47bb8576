import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { isNotFoundError } from "@/kernel/api/http-errors";
import { readRecord, toNumberOr } from "@/kernel/api/loose-values";
import { id, list, number, optional, pageList, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { toServerId } from "@/kernel/api/server-id";
import { patchQuery } from "@/kernel/cache/patch";
import { recordQuery } from "@/kernel/cache/queries";
import { checkUnchanged } from "@/kernel/form/check-unchanged";
import { changesOf } from "@/kernel/form/form-values";
import { useWrite } from "@/kernel/form/useWrite";
import { describeEventManagementFailure, describeSectionFailure } from "@/workspace/describe-failure";
import { Cue, followsCues, liveShowDayQuery, showDayPath, type CueStatus, type LiveShowDay } from "../cues";

const LoadInSlot = record({
  id,
  /** Both on the event's own clock. */
  startsLocal: text,
  endsLocal: text,
  label: text,
  booked: number,
  capacity: number,
  vehicles: number,
  /** May name fewer than have booked. */
  traders: list(record({ businessName: text })),
});
export type LoadInSlot = Infer<typeof LoadInSlot>;

/** The plan of a day. */
const RunOfShow = record({
  cues: pageList(Cue),
  /** "0" for the whole site; null where the server doesn't tell. */
  lockedStageIds: optional(list(text)),
  loadInSlots: list(LoadInSlot),
});
type RunOfShow = Infer<typeof RunOfShow>;

export const runOfShowQuery = (eventId: string, day: string) => ({
  ...recordQuery({ path: `${showDayPath(eventId)}/run-of-show`, params: { day }, of: RunOfShow }),
  ...followsCues,
});

/** Undefined where the server doesn't tell: the stage can then be both locked and opened. */
export const isStageLocked = (run: RunOfShow | undefined, stageId: string | null): boolean | undefined =>
  run ? run.lockedStageIds?.includes(stageId || "0") : false;

/** What a stage may be now for the buttons that lock it or open it, each of which turns one into the other. */
export const lockStates = (isLocked: boolean | undefined): boolean[] =>
  isLocked === undefined ? [false, true] : [isLocked];

/** Those that move with a cue: the ones after it on its stage that day, but never the curfew. */
export const laterCues = (cue: Cue, cues: readonly Cue[]): Cue[] =>
  cues.filter(
    (other) =>
      other.id !== cue.id && other.kind !== "curfew" && other.stageId === cue.stageId && other.startsAt >= cue.startsAt,
  );

export type CueDraft = Pick<
  Cue,
  "dayDate" | "stageId" | "startsAt" | "durationMinutes" | "title" | "kind" | "departmentKeys"
>;

const bodyOf = (cue: CueDraft & Partial<Pick<Cue, "programmingItemId" | "talentBookingId">>) => ({
  day_date: cue.dayDate,
  stage_id: toServerId(cue.stageId),
  starts_at: cue.startsAt,
  duration_minutes: cue.durationMinutes,
  title: cue.title,
  kind: cue.kind,
  department_keys: cue.departmentKeys,
  ...(cue.programmingItemId !== undefined && { programming_item_id: toServerId(cue.programmingItemId) }),
  ...(cue.talentBookingId !== undefined && { talent_booking_id: toServerId(cue.talentBookingId) }),
});

/** A cue that Orin proposes; it has no id before it is saved. */
const ProposedCue = record({ ...Cue.fields, id: text });
export type ProposedCue = Infer<typeof ProposedCue>;
const Draft = record({ cues: pageList(ProposedCue) });

export const describeShowDayFailure = (failure: unknown): string =>
  isNotFoundError(failure) ? describeEventManagementFailure(failure) : describeSectionFailure("eventShowDay", failure);

/** The changes of a day's plan, and the calls of its cues. */
export function useCueWrites(eventId: string) {
  const path = showDayPath(eventId);
  const shared = { refreshes: { path }, failure: describeShowDayFailure };
  return {
    /** Changes a cue from what it was `before`, or adds one. */
    save: useWrite({
      ...shared,
      write({ before, draft }: { before?: Cue; draft: CueDraft }, attempt) {
        if (!before) return apiClient.post(`${path}/cues`, bodyOf(draft), attempt);
        // What nobody has touched may be a colleague's by now.
        const changes = changesOf(bodyOf(before), bodyOf(draft));
        return apiClient.patch(`${path}/cues/${before.id}`, { ...changes, expected_version: before.version }, attempt);
      },
    }),
    shift: useWrite({
      ...shared,
      write: ({ cue, minutes, reflow }: { cue: Cue; minutes: number; reflow: boolean }, attempt) =>
        apiClient.post(`${path}/cues/${cue.id}/shift`, { minutes, reflow, expected_version: cue.version }, attempt),
    }),
    call: useWrite({
      ...shared,
      async write({ cue, status }: { cue: Cue; status: CueStatus }, attempt) {
        const live = liveShowDayQuery(eventId, cue.dayDate);
        // A colleague who calls the same stage may have been faster. Two who call the same agree.
        const statusNow = ({ cues }: Pick<LiveShowDay, "cues">) => {
          const now = cues.find(({ id }) => id === cue.id)?.status;
          return [now === status ? cue.status : now];
        };
        await checkUnchanged(live, { cues: [cue] }, statusNow, { isUrgent: true });
        await apiClient.post(`${path}/cues/${cue.id}/status`, { status }, attempt);
        // On a bad line the day is read again too late for the next call, which would take this one for a colleague's.
        patchQuery<LiveShowDay>(live.queryKey, (day) => {
          const cues = day?.cues.map((each) => (each.id === cue.id ? { ...each, status } : each));
          return cues && { ...day!, cues };
        });
      },
    }),
    fixTimes: useWrite({
      ...shared,
      write: ({ cue, start, finish }: { cue: Cue; start: string | null; finish: string | null }, attempt) =>
        apiClient.post(`${path}/cues/${cue.id}/times`, { actual_start: start, actual_finish: finish }, attempt),
    }),
  };
}

interface StageDay {
  day: string;
  /** Null for the whole site. */
  stageId: string | null;
  stage: string;
  isLocked: boolean;
}

/** Locks a stage's day, or opens it again. */
export function useStageLock(eventId: string) {
  const { t } = useTranslation("eventShowDay");
  const path = showDayPath(eventId);
  return useWrite({
    write: ({ day, stageId, isLocked }: StageDay, attempt) =>
      apiClient.post(`${path}/${isLocked ? "unlock" : "lock"}`, { day, stage_id: toServerId(stageId) }, attempt),
    success: (_, { stage, isLocked }) => t(isLocked ? "toasts.dayUnlocked" : "toasts.dayLocked", { stage }),
    refreshes: { path },
    failure: describeShowDayFailure,
  });
}

/** Orin's first plan of a day, made from the schedule and the opening hours. */
export const draftRunOfShow = async (eventId: string, day: string | undefined, changeoverMinutes: number) =>
  readAnswer(
    Draft,
    await apiClient.post(`${showDayPath(eventId)}/run-of-show/draft`, {
      ...(day && { day }),
      changeover_minutes: changeoverMinutes,
    }),
  ).cues;

/** Answers how many were new: a colleague may have saved the same ones. */
export async function applyDraft(eventId: string, cues: ProposedCue[], attempt: object): Promise<number> {
  const path = `${showDayPath(eventId)}/run-of-show/draft/apply`;
  const { data } = await apiClient.post(path, { cues: cues.map(bodyOf) }, attempt);
  return toNumberOr(readRecord(readRecord(data).data).saved, cues.length);
}
