/*
 * Lists performances in a sortable table, one row for each set, under the event day that it
 * belongs to. The days come in already filtered and are flattened into rows that remember their
 * day and their place in it, since the slot itself knows only the clocks' date. Stage, label and
 * conflicts are looked up in the schedule while the cells are drawn. Clicks and menu choices go
 * back to the parent with the slot.
 */
import { useTranslation } from "react-i18next";
import { StageBadge } from "@/kit/badges/StageBadge";
import { StatusDot, statusColors } from "@/kit/badges/StatusDot";
import { cn } from "@/kit/cn";
import { DataTable } from "@/kit/table/DataTable";
import { NotedCell } from "@/kit/table/NotedCell";
import type { Actions } from "@/kit/actions/Actions";
import { HubLink } from "../HubLink";
import type { TimeSlotRecord } from "../programming-items";
import type { useSchedule } from "./useSchedule";
import { useScheduleFormat } from "./useScheduleFormat";

type Schedule = ReturnType<typeof useSchedule>;

interface PerformanceTableProps {
  /**
   * Supplies the stages, conflicts and labels. Its own days aren't used here, as they may include
   * more than what is shown.
   */
  schedule: Schedule;
  /** Those that are shown. */
  days: Schedule["days"];
  onOpen: (slot: TimeSlotRecord) => void;
  /**
   * Without it the rows have no menu.
   */
  rowMenu?: (slot: TimeSlotRecord) => Actions;
}

/** All performances in their order, with their event day in place of the clocks' date. */
export function PerformanceTable({ schedule, days, onOpen, rowMenu }: PerformanceTableProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const { dayText, rangeText } = useScheduleFormat();
  const { stages, conflicts, performerLabel } = schedule;
  // `place` is the position among the day's shown sets and keeps the order that the schedule gave
  // them.
  const rows = days.flatMap(({ date, slots }) => slots.map((slot, place) => ({ id: slot.id, slot, date, place })));
  type Row = (typeof rows)[number];
  const stageOf = ({ slot }: Row) => stages.find(({ id }) => id === slot.stageId);
  return (
    <DataTable
      aria-label={t("title")}
      data={rows}
      getRowId={({ id }) => id}
      onRowClick={({ slot }) => onOpen(slot)}
      rowMenu={rowMenu && (({ slot }) => rowMenu(slot))}
      columns={[
        {
          key: "name",
          title: t("columns.name"),
          sortable: true,
          width: "minmax(200px, 3fr)",
          value: ({ slot }) => performerLabel(slot),
          render: ({ slot }) => (
            <SchedulePerformanceCell slot={slot} label={performerLabel(slot)} isConflicting={conflicts.has(slot.id)} />
          ),
        },
        {
          key: "day",
          title: t("columns.eventDay"),
          sortable: true,
          isMobileSummary: true,
          width: "minmax(130px, 1.2fr)",
          // Sorts as text, by day and then by the order within it. The zeros are needed for that:
          // "0002" comes before "0010", while "10" would come before "2". Sorting by the clock
          // instead would put a set at 00:30 ahead of the evening that it ends.
          value: ({ date, place }) => `${date} ${String(place).padStart(4, "0")}`,
          render: ({ date }) => <ScheduleDayCell date={date} />,
          renderMobile: ({ date }) => dayText(date),
        },
        {
          key: "stage",
          title: t("filters.stage"),
          sortable: true,
          isMobileSummary: true,
          width: "minmax(130px, 1.5fr)",
          // A set whose stage isn't found sorts by an empty name, although its cell shows the text
          // for an unknown stage.
          value: (row) => stageOf(row)?.name ?? "",
          render: (row) => {
            const stage = stageOf(row);
            return <StageBadge name={stage?.name ?? t("unknownStage")} color={stage?.color} />;
          },
        },
        {
          key: "time",
          title: t("columns.startEnd"),
          isMobileSummary: true,
          width: "minmax(165px, 1.2fr)",
          className: "tw:whitespace-nowrap tw:tabular-nums",
          // Where the clocks' date isn't the event day, it is added as a note: a set at 00:30 on 6
          // July in the row of 5 July would otherwise be read as the night before.
          render: ({ slot, date }) =>
            slot.date === date ? rangeText(slot) : <NotedCell notes={dayText(slot.date)}>{rangeText(slot)}</NotedCell>,
        },
        {
          key: "notes",
          title: t("columns.notes"),
          width: "minmax(120px, 2fr)",
          isHiddenOnMobile: true,
          render: ({ slot }) => <span className="tw:line-clamp-2">{slot.notes || "—"}</span>,
        },
      ]}
    />
  );
}

/**
 * Its date is the event day, so the link leads to that day even for a set after midnight.
 */
function ScheduleDayCell({ date }: { date: string }) {
  const { dayOnlyText, weekdayText } = useScheduleFormat();
  return (
    <div>
      <HubLink hub={{ kind: "day", date }}>{dayOnlyText(date)}</HubLink>
      <div className="tw:text-sm tw:text-ink-soft">{weekdayText(date)}</div>
    </div>
  );
}

interface SchedulePerformanceCellProps {
  slot: TimeSlotRecord;
  label: string;
  isConflicting: boolean;
}

/**
 * The name is a link just when there is exactly one performer, because a link can lead to one page
 * only. With none or several it is plain text.
 */
function SchedulePerformanceCell({ slot, label, isConflicting }: SchedulePerformanceCellProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const [only, ...others] = slot.participants;
  const setType = slot.setType.trim();
  // Compares the whole type, whatever its case: "Headline" and "HEADLINER" get the accent colour,
  // "Co-headliner" doesn't. The trimming above matters here, as a trailing space would break the
  // match.
  const isHeadline = /^headline(r)?$/i.test(setType);
  return (
    <div className="tw:min-w-0">
      <div className="tw:flex tw:items-center tw:gap-2 tw:font-medium tw:text-ink">
        {isConflicting && <StatusDot color={statusColors.attention} ariaLabel={t("conflicts.badge")} />}
        {only && !others.length ? (
          <HubLink hub={{ kind: "performer", id: only.artistId }}>{label}</HubLink>
        ) : (
          <span>{label}</span>
        )}
      </div>
      {setType && <div className={cn("tw:text-sm", isHeadline ? "tw:text-accent" : "tw:text-ink-soft")}>{setType}</div>}
    </div>
  );
}
