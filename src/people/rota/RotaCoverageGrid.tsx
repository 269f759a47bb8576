/*
 * Turns a day's coverage into a table with a row for each department and a column for each shown
 * hour. A cell's state, from what is needed and filled, picks its colours, and the legend below
 * adds how many places are unconfirmed.
 */
import { sentences } from "@/kit/values/sentences";
import { useTeamNames } from "../useTeamNames";
import { useStaffingLabels } from "./useStaffingLabels";
import { coverStateOf, hoursShown, morningOf, type CoverageDay, type CoverState } from "./coverage";
import { HourTable } from "./HourTable";

/**
 * "none" has no look, as its cell is returned blank before the lookup. The type makes a newly
 * added state ask for its own.
 */
const LOOKS: Record<Exclude<CoverState, "none">, string> = {
  empty: "tw:bg-danger-soft tw:text-danger",
  short: "tw:bg-caution-soft tw:text-caution",
  covered: "tw:bg-positive-soft tw:text-positive",
};

interface RotaCoverageGridProps {
  coverage: CoverageDay;
  /** The places that count as filled, and whose people haven't said yes. */
  unconfirmed: number;
}

/** Hour by hour, how many people of each team are on shift. Nothing for a day on which nobody is needed. */
export function RotaCoverageGrid({ coverage, unconfirmed }: RotaCoverageGridProps) {
  const { t } = useStaffingLabels();
  const { departmentLabel } = useTeamNames();
  const shown = hoursShown(coverage);
  if (!shown.length) return null;
  // Hours of 24 and more wrap to the next morning: 25 is written "01", and 9 becomes "09".
  const write = (hour: number) => String(hour % 24).padStart(2, "0");
  return (
    <figure data-walkthrough="em-rota-coverage" className="tw:flex tw:min-w-0 tw:flex-col tw:gap-2">
      <HourTable
        caption={t("rota.coverage.caption")}
        heading={t("rota.coverage.department")}
        hours={shown.map(write)}
        startsAt={morningOf(coverage)}
        rows={coverage.departments.map(({ department, hours }) => ({
          name: departmentLabel(department),
          cells: shown.map((hour) => {
            // `hours` is read by the hour itself, not by its position in `shown`. Each department
            // needs an entry for each shown hour, as a gap would throw here.
            const { needed, filled } = hours[hour]!;
            const state = coverStateOf({ needed, filled });
            if (state === "none") return {};
            const title = t("rota.coverage.cellTitle", { filled, needed, hour: write(hour) });
            return { text: `${filled}/${needed}`, title, className: LOOKS[state] };
          }),
        }))}
      />
      <figcaption className="tw:text-sm tw:text-ink-soft">
        {sentences(
          t("rota.coverage.legend"),
          unconfirmed > 0 && t("rota.coverage.unconfirmed", { count: unconfirmed }),
        )}
      </figcaption>
    </figure>
  );
}
