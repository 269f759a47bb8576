/*
 * Gathers the section's translator and formatter into one set of writers, so that lists, periods,
 * statuses and history entries are worded alike wherever they appear. The writers for days, times
 * and moments take missing values: a day falls back to an empty text, a time or moment to what was
 * given.
 */
import { useSectionLabels } from "@/workspace/useSectionLabels";

type Text = string | null | undefined;

interface HirePeriod {
  /** Days. */
  startsOn: string;
  endsOn: string;
  days: number;
}

interface HireHistoryEntry {
  kind: string;
  /** "orin", "system", or else somebody of the team. */
  actorKind: string;
  actorName: string;
}

const LONG_DAY = { weekday: "long", day: "numeric", month: "long", fallback: "" } as const;

/** The texts of the hire and shopping lists, with amounts, days and times as they write them. */
export function useHireListsFormat() {
  const { t, format } = useSectionLabels("eventHireLists");
  const day = (value: Text) => format.shortDay(value, { fallback: "" });
  return {
    t,
    format,
    money: (minor: number, currency: string) => format.money(minor, currency),
    moneyList: format.moneyList,
    day,
    longDay: (value: Text) => format.venueDay(value, LONG_DAY),
    // The count is taken from `days`, not worked out from the two ends: 2027-06-12 to 2027-06-14
    // with `days` 3 is written with count 3. Equal ends are written as one day, whatever `days`
    // says.
    period(period: HirePeriod | null): string {
      if (!period) return t("line.noDays");
      const { startsOn, endsOn, days } = period;
      if (startsOn === endsOn) return t("line.oneDay", { day: day(startsOn) });
      return t("line.period", { from: day(startsOn), to: day(endsOn), count: days });
    },
    /** On the event's own clock, wherever the viewer is. */
    eventTime: (time: Text) => format.shortVenueTime(time?.slice(0, 16), { fallback: time ?? "" }),
    when: (moment: Text) => format.moment(moment, { fallback: moment ?? "" }),
    statusLabel: (status: string, list: string) =>
      t(`${list === "hospitality" ? "shoppingStatus" : "status"}.${status}`),
    listLabel: (list: string) => t(`lists.${list}`),
    // The keys are tried in order, so a kind without a text of its own gets the general one.
    historyLabel: ({ kind }: HireHistoryEntry) => t([`history.${kind}`, "history.other"]),
    actorLabel({ actorKind, actorName }: HireHistoryEntry): string {
      if (actorKind === "orin") return t("history.byOrin");
      if (actorKind === "system") return t("history.bySystem");
      return actorName || t("history.byTeam");
    },
  };
}
