/*
 * Writes single changes to hours: approving chosen lines and correcting one. Each write names the
 * paths to refresh, so the lists on the page are read again instead of being patched here.
 */
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { useWrite } from "@/kernel/form/useWrite";
import { showToast } from "@/kit/popups/toast";
import type { AdjustedHours } from "../AdjustHoursDialog";
import { ApproveLinesResult, toAdjustmentBody, toApprovedLines, type HoursLine } from "../hours-lines";
import { useHoursLabels } from "../useHoursLabels";
import { hoursPath } from "./hours";

/** Approves hours line by line, and corrects them. */
export function useHoursActions(eventId: string) {
  const { t, duration, errorText } = useHoursLabels();
  const path = hoursPath(eventId);

  const approveLines = useWrite({
    write: async (lines: HoursLine[], attempt) =>
      readAnswer(
        ApproveLinesResult,
        await apiClient.post(`${path}/approve`, { lines: toApprovedLines(lines) }, attempt),
      ),
    refreshes: { path },
    onSuccess({ approved, approvedMinutes, skipped }) {
      // The request can succeed without approving a line, so zero gets a warning and not a success
      // message.
      if (!approved) return showToast(t("toasts.nothingApproved"), "warning");
      // With 3 approved and 1 skipped the message gives both counts; the approved time is named
      // only when no line was left out.
      return showToast(
        skipped.length
          ? t("toasts.approvedSkipped", { count: approved, skipped: skipped.length })
          : t("toasts.approved", { count: approved, hours: duration(approvedMinutes) }),
      );
    },
    failure: errorText,
  });

  // Refreshes the event's shifts along with its hours, so both are read anew after a correction.
  const adjust = useWrite({
    write: ({ assignmentId, change }: AdjustedHours, attempt) =>
      apiClient.patch(`${path}/lines/${assignmentId}`, toAdjustmentBody(change), attempt),
    refreshes: { path: [path, `event/${eventId}/shifts`] },
    success: t("toasts.adjusted"),
    failure: errorText,
  });
  return { approveLines, adjust };
}
