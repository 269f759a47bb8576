/*
 * Builds the columns in which a table shows the shifts of a rota. Small helpers turn a shift into
 * its names, its label and its percentage, and the columns use them both as values and for what is
 * drawn. Stage names come from the event's own list, since a shift has only the stage's id. At the
 * end every column's drawing is wrapped once more, so that a cancelled shift looks faded right
 * across its row.
 */
import type { ReactNode } from "react";
import { stages as stageList } from "@/artists/stages";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { cn } from "@/kit/cn";
import { ProgressBar } from "@/kit/status/ProgressBar";
import type { DataTableColumn } from "@/kit/table/column";
import { NotedCell } from "@/kit/table/NotedCell";
import { comma } from "@/kit/values/sentences";
import { useCollection } from "@/workspace/useCollection";
import { holdsPlace, type RotaShift } from "../shifts";
import { useTeamNames } from "../useTeamNames";
import { useStaffingLabels } from "./useStaffingLabels";

const MOST_NAMES = 3;

/**
 * 3 of 4 gives 75, and 5 of 4 stays at 100 rather than 125. A shift that needs nobody gives 0,
 * which also avoids dividing by zero.
 */
const filledPercent = ({ filled, headcountNeeded }: Pick<RotaShift, "filled" | "headcountNeeded">): number =>
  headcountNeeded ? Math.min(100, Math.round((filled / headcountNeeded) * 100)) : 0;

/** A shift as a row: when it is, what and where it is, who is on it, how far it is filled, and its state. */
export function useShiftColumns(): DataTableColumn<RotaShift>[] {
  const { t, dayLabel, timesLabel } = useStaffingLabels();
  const { departmentLabel } = useTeamNames();
  const stages = useCollection(stageList).rows;

  // Five holders read as three names and " +2"; exactly three have nothing after them.
  function namesOf({ assignments }: RotaShift): string {
    // Leaves out those who declined, didn't come or were removed. Somebody who is only invited is
    // still named.
    const names = assignments.filter(holdsPlace).map(({ personName }) => personName);
    if (!names.length) return t("rota.nobodyYet");
    const more = names.length - MOST_NAMES;
    return names.slice(0, MOST_NAMES).join(comma()) + (more > 0 ? ` +${more}` : "");
  }
  // Empty parts are dropped together with their dots. A stage that isn't in the list, as while it
  // loads, is left out too; the fallback text appears only when all three are absent.
  const labelOf = ({ role, zone, stageId }: RotaShift) =>
    [role, zone, stages.find(({ id }) => id === stageId)?.name].filter(Boolean).join(" · ") || t("rota.noRole");

  // The added type makes render required, because the wrapper below calls it on every column.
  const columns: (DataTableColumn<RotaShift> & { render: (shift: RotaShift) => ReactNode })[] = [
    {
      key: "startsAt",
      title: t("rota.columns.when"),
      sortable: true,
      isMobileSummary: true,
      width: "minmax(120px, 1fr)",
      render: (shift) => (
        <NotedCell notes={dayLabel(shift.startsAt)}>
          <span className="tw:font-medium tw:text-ink tw:tabular-nums">{timesLabel(shift)}</span>
        </NotedCell>
      ),
    },
    {
      key: "role",
      title: t("rota.columns.role"),
      sortable: true,
      isMobileSummary: true,
      value: labelOf,
      width: "minmax(168px, 2fr)",
      render: (shift) => <NotedCell notes={departmentLabel(shift.department)}>{labelOf(shift)}</NotedCell>,
    },
    {
      key: "people",
      title: t("rota.columns.people"),
      value: namesOf,
      width: "minmax(184px, 3fr)",
      className: "tw:whitespace-normal tw:wrap-anywhere",
      render: namesOf,
    },
    {
      key: "filled",
      title: t("rota.columns.filled"),
      sortable: true,
      isMobileSummary: true,
      value: filledPercent,
      width: "minmax(128px, 1fr)",
      // The colour follows the open places that the server counts, not the percentage worked out
      // here.
      render: (shift) => (
        <div className="tw:flex tw:w-full tw:flex-col tw:gap-1.5">
          {t("rota.filledOf", { filled: shift.filled, needed: shift.headcountNeeded })}
          <ProgressBar
            value={filledPercent(shift)}
            ariaLabel={t("rota.columns.filled")}
            size="thin"
            tone={shift.openPlaces ? "warning" : "peach"}
          />
        </div>
      ),
    },
    {
      key: "status",
      title: t("rota.columns.status"),
      sortable: true,
      isMobileSummary: true,
      render: ({ status }) => <StatusBadge status={status} texts="eventStaffing:shiftStatuses" />,
    },
  ];
  // Fading is done here once, so a new column gets it without doing anything itself.
  return columns.map((column) => ({
    ...column,
    render: (shift) => (
      <div className={cn("tw:w-full", shift.status === "cancelled" && "tw:opacity-50")}>{column.render(shift)}</div>
    ),
  }));
}
