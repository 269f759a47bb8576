/*
 * Turns a timeline entry's kind into a translated line, filling in the new status or the number of
 * recipients where the kind calls for it.
 */
import type { TFunction } from "i18next";
import type { TimelineEntry } from "./incidents";

const TEXTS: Partial<Record<string, string>> = {
  reported: "reported",
  edit: "edited",
  orin_suggestion: "orinSuggestion",
  redaction: "redaction",
};

/** The line of what happened. */
export function incidentTimelineText({ kind, toStatus, changes }: TimelineEntry, t: TFunction): string {
  if (kind === "status_change")
    return t("incidents.timeline.statusChange", { status: t(`incidentStatuses.${toStatus ?? "reported"}`) });
  if (kind === "alert") return t("incidents.timeline.alert", { count: changes.recipientCount });
  // A kind that TEXTS lacks reads as a note.
  return t(`incidents.timeline.${TEXTS[kind] ?? "note"}`);
}
