import { comma } from "@/kit/values/sentences";
import { useSectionLabels } from "@/workspace/useSectionLabels";

interface HistoryStep {
  /** "status_change", "updated", "photo" or another word. */
  kind: string;
  toStatus?: string;
  changes: Record<string, unknown>;
}

const APPROVALS: Record<string, string> = {
  asked_again: "history.approvalAskedAgain",
  no_longer_needed: "history.approvalNoLongerNeeded",
};

/** The texts of the passes for people at work. */
export function usePassesLabels() {
  const labels = useSectionLabels("eventAccreditation");
  const { t, format } = labels;
  const dayLabel = (day: string) => format.shortDay(day);
  return {
    ...labels,
    dateTimeLabel: (moment: string | null | undefined) => format.moment(moment, { fallback: "" }),
    /** Days as they stand on a pass, which without any is good on every day. */
    daysLabel: (days: readonly string[]) => (days.length ? days.map(dayLabel).join(comma()) : t("badges.everyDay")),
    dayLabel,
    passHistoryLabel({ kind, toStatus, changes }: HistoryStep): string {
      if (kind === "status_change" && toStatus)
        return t("history.status", { status: t(`statuses.${toStatus}`, toStatus) });
      const approval = kind === "updated" && APPROVALS[String(changes.approval)];
      if (approval) return t(approval);
      if (kind === "photo") return t([`history.photo.${String(changes.action ?? "added")}`, "history.photo.added"]);
      return t([`history.kinds.${kind}`, "history.kinds.updated"]);
    },
    mealsLabel: (perDay: number) => (perDay > 0 ? t("meals.perDay", { count: perDay }) : ""),
  };
}
