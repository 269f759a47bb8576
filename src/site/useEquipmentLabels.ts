import type { TFunction } from "i18next";
import { useSectionLabels } from "@/workspace/useSectionLabels";
import { equipmentErrorText } from "./equipment";

type Text = string | null | undefined;

interface HistoryEntry {
  kind: string;
  actorKind: string;
  actorName: string | null;
}

const OR_NOTHING = { fallback: "" };

/** Who has done something: Orin, the platform, somebody of the outside team, or one's own. */
function actorIn(t: TFunction<string>, { actorKind, actorName }: HistoryEntry, ownTeam: string): string {
  if (actorKind === "orin") return t("history.byOrin");
  if (actorKind === "system") return t("history.bySystem");
  if (actorKind !== "contact") return actorName || t(ownTeam);
  return actorName ? t("history.byContactNamed", { name: actorName }) : t("history.byContact");
}

/** The texts of the kit that outside teams order. */
export function useEquipmentLabels() {
  const { t, format } = useSectionLabels("eventEquipment");
  const day = (value: Text) => format.shortDay(value, OR_NOTHING);
  return {
    t,
    format,
    errorMessage: equipmentErrorText,
    moneyList: format.moneyList,
    day,
    days(from: Text, until: Text): string {
      if (!from || !until || from === until) return day(from || until);
      return t("dates.range", { from: day(from), until: day(until) });
    },
    /** On the event's own clock. */
    wallClock: (time: Text) => [day(time), format.clock(time, OR_NOTHING)].filter(Boolean).join(", "),
    dateTime: (moment: Text) => format.shortMoment(moment, OR_NOTHING),
    progressLabel: (progress: string) => t(`progress.${progress}`),
    invoiceLabel: (status: string) => t([`invoice.status.${status}`, "invoice.status.other"]),
    historyLabel: ({ kind }: HistoryEntry) => t([`history.${kind}`, "history.other"]),
    actorLabel: (entry: HistoryEntry) => actorIn(t, entry, "history.byTeamMember"),
    /** A kind of the organiser's own is shown as it was written. */
    kindLabel: (kind: string) => t(`teamKinds.${kind}`, kind.trim() || t("teamKinds.other")),
  };
}

/** The texts of the files that outside teams are asked for. */
export function useFileRequestLabels() {
  const labels = useSectionLabels("eventFileRequests");
  const { t, format } = labels;
  return {
    ...labels,
    dateTimeLabel: (moment: Text) => format.shortMoment(moment, OR_NOTHING),
    dateLabel: (day: Text) => format.venueDay(day, { fallback: day ?? "" }),
    /** In whole units of the currency. */
    moneyLabel(amount: number | null, currency: Text): string {
      if (amount === null) return "";
      return currency
        ? format.money(amount * 100, currency, { digits: 2, maximumFractionDigits: 0 })
        : format.number(amount);
    },
    statusLabel: (status: string) => t([`status.${status}`, "status.other"]),
    historyLabel: ({ kind }: HistoryEntry) => t([`history.kinds.${kind}`, "history.kinds.other"]),
    actorLabel: (entry: HistoryEntry) => actorIn(t, entry, "history.byTeam"),
  };
}
