/*
 * Sums up a day of the schedule in little space, as thin bars along a timeline or as a few
 * coloured squares. Both views look up a slot's stage by its id to get the colour, and both cap
 * what they draw and show the rest as a number.
 */
import { useTranslation } from "react-i18next";
import { StatusDot } from "@/kit/badges/StatusDot";
import { Badge } from "@/kit/badges/Badge";
import { withOpacity } from "@/kit/display/avatar";
import type { ScheduleDay } from "./schedule-days";
import type { StageRecord } from "../stages";
import { barOf } from "./timeline";
import { NowLine, TimelineGrid } from "./TimelineGrid";

const MOST_BARS = 24;
const MOST_SWATCHES = 2;

interface DaySummaryStripProps {
  day: ScheduleDay;
  stages: readonly StageRecord[];
  currentTimeLeftPct?: number;
  tickCount: number;
}

/** A folded day: its first sets as thin bars. */
export function DaySummaryStrip({ day, stages, currentTimeLeftPct, tickCount }: DaySummaryStripProps) {
  // With 30 slots this is 6 and the badge reads "+6"; with 24 or fewer it is zero or below and
  // there is no badge.
  const more = day.slots.length - MOST_BARS;
  return (
    <div className="tw:relative tw:h-full">
      <TimelineGrid tickCount={tickCount} />
      <NowLine leftPct={currentTimeLeftPct} />
      {day.slots.slice(0, MOST_BARS).map((slot) => {
        // A slot that has no bar on this day, or whose stage is unknown or has no colour, is
        // passed over.
        const bar = barOf(slot, day);
        const color = stages.find(({ id }) => id === slot.stageId)?.color;
        if (!bar || !color) return null;
        const style = {
          left: `${bar.leftPct}%`,
          width: `${bar.widthPct}%`,
          background: withOpacity(color, 20),
          borderColor: color,
        };
        return (
          <span
            key={slot.id}
            style={style}
            className="tw:absolute tw:inset-y-4 tw:min-w-6 tw:rounded-tag tw:border-0 tw:border-l-4 tw:border-solid"
          />
        );
      })}
      {more > 0 && (
        <span className="tw:absolute tw:top-1/2 tw:right-1 tw:-translate-y-1/2">
          <Badge size="small" text={`+${more}`} />
        </span>
      )}
    </div>
  );
}

/** The colours of the stages that play on a day: two of them, and the number of the others. */
export function DayStageSwatches({ slots, stages }: Pick<ScheduleDay, "slots"> & { stages: readonly StageRecord[] }) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  // A set keeps the order of first appearance: slots on stages 3, 1, 3 and 2 give 3, 1 and 2.
  // Squares for 3 and 1 are shown, followed by "+1".
  const ids = [...new Set(slots.map(({ stageId }) => stageId))];
  // The empty list makes `flatMap` drop an id that has no stage, which is then counted among the
  // others.
  const shown = ids.slice(0, MOST_SWATCHES).flatMap((id) => stages.find((stage) => stage.id === id) ?? []);
  const others = ids.length - shown.length;
  // Covers a day without slots as well, so no empty element with a title is left behind.
  if (!shown.length) return null;
  return (
    <span className="tw:inline-flex tw:items-center tw:gap-1" title={t("stageCount", { count: ids.length })}>
      {shown.map(({ id, color }) => (
        <StatusDot key={id} shape="square" size="sm" color={color} />
      ))}
      {others > 0 && <span className="tw:text-2xs">+{others}</span>}
    </span>
  );
}
