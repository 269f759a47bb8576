/*
 * Builds the three columns of the hours table: the person with shift and presence, the time worked
 * with its flags, and the state. All wording and time formats come from the label hooks, so the
 * function is itself a hook and must be called as one.
 */
import { Badge } from "@/kit/badges/Badge";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import type { DataTableColumn } from "@/kit/table/column";
import { NotedCell } from "@/kit/table/NotedCell";
import type { HoursLine } from "../hours-lines";
import { useHoursLabels } from "../useHoursLabels";
import { useTeamNames } from "../useTeamNames";

/** One line of hours: who worked when, how long, and how far that is approved. */
export function useHoursColumns(): DataTableColumn<HoursLine>[] {
  const { t, shiftWhen, duration, change, timeLabel, flagText } = useHoursLabels();
  const { teamLabel } = useTeamNames();

  // Gives the check-in and the check-out in one text, with a wording of its own where the
  // check-out is missing. Without a check-in it stops at once and doesn't look at the check-out.
  function presence({ checkedInAt, checkedOutAt }: HoursLine): string {
    if (!checkedInAt) return t("line.notIn");
    const out = checkedOutAt ? t("line.out", { time: timeLabel(checkedOutAt) }) : t("line.noOut");
    return `${t("line.in", { time: timeLabel(checkedInAt) })} · ${out}`;
  }
  return [
    {
      key: "personName",
      title: t("columns.person"),
      width: "minmax(240px, 4fr)",
      // Empty parts are filtered out before joining, so a line without a role ends without a stray
      // dot. A no-show gets no presence note, as the state column tells it already.
      render: (line) => (
        <NotedCell
          isStacked
          notes={[
            [shiftWhen(line), teamLabel(line.department ?? ""), line.role].filter(Boolean).join(" · "),
            line.state !== "no_show" && presence(line),
          ]}
        >
          <span className="tw:mr-2 tw:font-medium tw:text-ink">{line.personName}</span>
          {line.organisation && <Badge size="small" text={line.organisation.name} />}
        </NotedCell>
      ),
      // The cell shows more than the name, but only the name is copied.
      copyValueNormalizer: ({ personName }) => personName,
    },
    {
      key: "hours",
      title: t("columns.hours"),
      width: "minmax(170px, 2fr)",
      isMobileSummary: true,
      // For somebody still on shift the total is worded as "so far", because it isn't final. An
      // adjustment is noted when it isn't zero, so one that takes minutes away is shown too.
      render: (line) => {
        const { totalMinutes, scheduledMinutes, adjustmentMinutes, flags, state } = line;
        return (
          <NotedCell
            notes={[
              t("line.scheduled", { hours: duration(scheduledMinutes) }),
              adjustmentMinutes !== 0 && t("line.adjusted", { change: change(adjustmentMinutes) }),
            ]}
          >
            {state === "on_shift" ? t("line.soFar", { hours: duration(totalMinutes) }) : duration(totalMinutes)}
            {flags.length > 0 && (
              <ul aria-label={t("line.orinFlags")} className="tw:flex tw:flex-wrap tw:gap-1 tw:py-0.5">
                {flags.map((flag) => (
                  <li key={flag}>
                    <Badge size="small" variant="danger" text={flagText(flag)} />
                  </li>
                ))}
              </ul>
            )}
          </NotedCell>
        );
      },
    },
    {
      key: "state",
      title: t("columns.state"),
      width: "minmax(150px, 1.5fr)",
      render: ({ state }) => <StatusBadge status={state} texts="eventHours:states" />,
    },
  ];
}
