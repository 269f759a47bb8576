import { useSectionLabels } from "@/workspace/useSectionLabels";
import type { OrganisationHistoryEntry, StillNeededItem } from "./organisations";

export const ORGANISATION_KINDS = ["press", "contractor", "supplier", "partner", "other"] as const;

/** The texts of outside organisations, for the team and for the organisations' own pages. */
export function useOrganisationLabels() {
  const labels = useSectionLabels("eventOrganisations");
  const { t, format } = labels;
  return {
    ...labels,
    dateTimeLabel: (moment: string | null | undefined) => format.shortMoment(moment, { fallback: "" }),
    /** An event's own day; what can't be read is shown as it came. */
    eventDateLabel: (date: string | null | undefined) =>
      format.venueDay(date?.slice(0, 10), {
        weekday: "long",
        day: "numeric",
        month: "long",
        year: "numeric",
        fallback: date ?? "",
      }),
    /** A kind of the organiser's own is shown as it was written. */
    kindLabel: (kind: string | null | undefined) =>
      ORGANISATION_KINDS.some((known) => known === kind) ? t(`kinds.${kind}`) : kind?.trim() || t("kinds.other"),
    statusLabel: (status: string) => t(`status.${status}`),
    stillNeededLabel: ({ key, labelKey, params }: StillNeededItem) => t(labelKey, { ...params, defaultValue: key }),
    historyLabel: ({ kind, changes }: OrganisationHistoryEntry) =>
      t([`history.${kind}`, "history.other"], { count: changes.count ?? 1 }),
    actorLabel({ actorKind, actorName }: OrganisationHistoryEntry): string {
      if (actorKind === "orin") return t("history.byOrin");
      if (actorKind === "system") return t("history.bySystem");
      if (actorKind === "contact")
        return actorName ? t("history.byContactNamed", { name: actorName }) : t("history.byContact");
      return actorName || t("history.byTeam");
    },
  };
}
