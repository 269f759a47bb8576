import { labelled } from "@/kit/values/labelled";
import { comma } from "@/kit/values/sentences";
import { useSectionLabels } from "@/workspace/useSectionLabels";

interface Needs {
  needs: Record<string, number>;
  otherNeeds: string[];
}

const DAY = { weekday: "long", day: "numeric", month: "short" } as const;

/** The texts of the crew's meals, for the desks and the organiser's pages. Needs have theirs in "eventDesk". */
export function useCrewMealsLabels() {
  const { t, format, errorMessage } = useSectionLabels("eventCrewMeals");
  const clock = (time: string) => format.clock(time.padStart(5, "0"), { fallback: time });
  const needLabel = (need: string) => t([`eventDesk:needs.${need}`, "eventDesk:needs.other"]);
  return {
    t,
    format,
    errorText: errorMessage,
    dayLabel: (day: string | null) => format.venueDay(day, { ...DAY, fallback: day ?? "" }),
    countLabel: format.number,
    needLabel,
    /** "Vegan: 2, Nut allergy: 1"; empty where nobody has any. */
    needsLine: (needs: Record<string, number>) =>
      Object.entries(needs)
        .map(([need, count]) => labelled(needLabel(need), format.number(count)))
        .join(comma()),
    /** For the kitchen: what those with another need can't eat, or whom to ask. */
    otherNeedsIn: ({ needs, otherNeeds }: Needs) => {
      const hasOther = Object.keys(needs).some((need) => needs[need] && needLabel(need) === needLabel("other"));
      return hasOther && !otherNeeds.length ? [t("kitchen.askOther")] : otherNeeds;
    },
    timeRange: (from: string, to: string) => t("times.range", { from: clock(from), to: clock(to) }),
    money: format.money,
  };
}
