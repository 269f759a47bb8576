import { useWrite } from "@/kernel/form/useWrite";
import { showToast } from "@/kit/popups/toast";
import type { AdjustedHours } from "@/people/AdjustHoursDialog";
import type { HoursLine } from "@/people/hours-lines";
import { myHoursApi, myHoursPath } from "@/people/my-hours-api";
import { useHoursLabels } from "@/people/useHoursLabels";

/** Whoever leads a team approves and corrects its hours, but never their own. */
export function useMyHoursApproval(token: string, eventId: string) {
  const { t, duration, errorText } = useHoursLabels();
  const path = myHoursPath(token);

  const approveLines = useWrite({
    write: (lines: readonly HoursLine[], attempt) => myHoursApi.approveLines(token, eventId, lines, attempt),
    refreshes: { path },
    onSuccess({ approved, approvedMinutes, skipped }) {
      if (!approved) {
        const isOwn = skipped.some(({ reason }) => reason === "own_line");
        return showToast(t(isOwn ? "errors.own_line" : "toasts.nothingApproved"), "warning");
      }
      return showToast(
        skipped.length
          ? t("toasts.approvedSkipped", { count: approved, skipped: skipped.length })
          : t("toasts.approved", { count: approved, hours: duration(approvedMinutes) }),
      );
    },
    failure: errorText,
  });
  const adjust = useWrite({
    write: ({ assignmentId, change }: AdjustedHours, attempt) =>
      myHoursApi.adjust(token, eventId, assignmentId, change, attempt),
    refreshes: { path },
    success: t("toasts.adjusted"),
    failure: errorText,
  });
  return { approveLines, adjust };
}
