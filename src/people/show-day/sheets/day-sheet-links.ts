/*
 * Holds the server side of the day sheets section: which sheets a day offers, which links exist,
 * and the writes that make, turn off and send them. Answers are read through the record shapes
 * here before the components see them. The writes share one failure text and one path to refresh,
 * which is also the path the list of links is read from, so the panel follows what was done.
 */
import { useQuery } from "@tanstack/react-query";
import { apiClient } from "@/kernel/api/api-client";
import {
  field,
  flag,
  id,
  list,
  number,
  oneOf,
  optional,
  readAnswer,
  record,
  text,
  type Infer,
} from "@/kernel/api/record";
import { readList } from "@/kernel/api/loose-values";
import { listQuery, recordQuery } from "@/kernel/cache/queries";
import { useWrite } from "@/kernel/form/useWrite";
import { showToast } from "@/kit/popups/toast";
import { showDayPath } from "../../cues";
import { NamedDepartment, SHEET_KINDS, type SheetScope } from "../../day-sheet";
import { useShowDayLabels } from "../useShowDayLabels";
import { describeShowDayFailure } from "../run-of-show";

/**
 * Enough for acts and stages. Departments have a shape of their own, as their label is worked out
 * by departmentName.
 */
const Named = record({ id, name: text });

/** Who can have a day sheet on a day. */
const DaySheetOptions = record({ departments: list(NamedDepartment), performers: list(Named), stages: list(Named) });
export type DaySheetOptions = Infer<typeof DaySheetOptions>;

/**
 * The day is part of the request, so another day brings other options.
 */
export const daySheetOptionsQuery = (eventId: string, day: string) => ({
  ...recordQuery({ path: `${showDayPath(eventId)}/day-sheets/options`, params: { day }, of: DaySheetOptions }),
  meta: { follows: ["cue", "department", "stage", "talent_booking"] },
});

/**
 * Serves both the list and the answer to making a link. The path is optional because the list
 * comes without it.
 */
const DaySheetLink = record({
  id,
  isActive: flag,
  scopeKind: oneOf(...SHEET_KINDS),
  scopeId: text,
  dayDate: text,
  expiresAt: text,
  viewCount: number,
  /** The page's address with its token, given only to whoever makes the link. */
  path: optional(text),
});
export type DaySheetLink = Infer<typeof DaySheetLink>;

/**
 * Reads a list and keeps its length, so an answer with three entries under "sent" becomes 3.
 */
const count = field((value) => readList(value).length);
const Sent = record({ sent: count, skipped: count });

/** The links to an event's day sheets, with the ways to make one, to turn one off, and to send them to the leads. */
export function useDaySheetLinks(eventId: string) {
  const { t } = useShowDayLabels();
  const path = `${showDayPath(eventId)}/day-sheet-links`;
  // Spread first into each write, so a write can add to these or override them.
  const shared = { refreshes: { path }, failure: describeShowDayFailure };
  return {
    links: useQuery(listQuery({ path, of: DaySheetLink })),
    share: useWrite({
      ...shared,
      // Translates the scope into the server's field names. Ids are text on this side and numbers
      // in the body, so "4" is sent as 4.
      write: async (
        { kind, id: scopeId, day, days, includeContacts }: SheetScope & { days: number; includeContacts: boolean },
        attempt,
      ) =>
        readAnswer(
          DaySheetLink,
          await apiClient.post(
            path,
            {
              scope_kind: kind,
              scope_id: Number(scopeId),
              day_date: day,
              expires_in_days: days,
              include_contacts: includeContacts,
            },
            attempt,
          ),
        ),
    }),
    revoke: useWrite({
      ...shared,
      // Takes the whole link but uses just its id. The refresh that follows reads the list again,
      // and the panel then filters the link out by isActive.
      write: (link: DaySheetLink, attempt) => apiClient.post(`${path}/${link.id}/revoke`, {}, attempt),
      success: t("toasts.linkRevoked"),
    }),
    sendToLeads: useWrite({
      ...shared,
      isLetter: true,
      // Posts to the sheets' own address rather than the links' path, with the ids as numbers.
      write: async ({ day, departmentIds }: { day: string; departmentIds: string[] }, attempt) => {
        const body = { day, department_ids: departmentIds.map(Number) };
        return readAnswer(Sent, await apiClient.post(`${showDayPath(eventId)}/day-sheets/send`, body, attempt));
      },
      // Six sent and one skipped gives the text with both counts, as a success. With none sent it
      // is a warning, whether or not any were skipped.
      onSuccess({ sent, skipped }) {
        const key = skipped ? "toasts.sentWithSkipped" : "toasts.sent";
        showToast(t(key, { count: sent, skipped }), sent ? "success" : "warning");
      },
    }),
  };
}
