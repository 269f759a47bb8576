/*
 * Draws one stage's sets for a day as bars over a grid and the now line. Positions come from
 * `barsOn`, except for the bar being resized, which follows the live preview of `useBarResize`.
 * When a resize is done, the new times are turned into a slot, announced and passed up. The
 * component is memoised, so its props should keep their identity while nothing has changed.
 */
import { memo } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import { announce } from "@/kit/status/announce";
import type { TimeSlotRecord } from "../programming-items";
import type { ScheduleDay } from "./schedule-days";
import { PerformanceTimelineBar } from "./PerformanceTimelineBar";
import { barsOn, MEASURES, MIN_WIDTH_PCT, resized, type TimelineStage } from "./timeline";
import { NowLine, TimelineGrid } from "./TimelineGrid";
import { useBarResize } from "./useBarResize";
import { useScheduleFormat } from "./useScheduleFormat";

interface StageTimelineRowProps {
  stage: TimelineStage;
  day: ScheduleDay;
  /** This stage's sets on this day, by their start. */
  slots: readonly TimeSlotRecord[];
  conflicts: ReadonlyMap<string, readonly string[]>;
  performerLabel: (slot: TimeSlotRecord) => string;
  currentTimeLeftPct?: number;
  tickCount: number;
  isLastRow: boolean;
  selectedSlotId: string | null;
  onEditSlot: (slot: TimeSlotRecord) => void;
  /** Receives the set with its new times. */
  onResizeSlot?: (slot: TimeSlotRecord) => void;
}

/** Sets that overlap share the track's height, so that both can be read. */
const LANES = {
  whole: "tw:top-2.5 tw:bottom-2.25",
  upper: "tw:top-2.5 tw:bottom-7.5 tw:ring-1 tw:ring-danger",
  lower: "tw:top-7.75 tw:bottom-2.25 tw:ring-1 tw:ring-danger",
};

/** A stage's track on one day. */
export const StageTimelineRow = memo(function StageTimelineRow(props: StageTimelineRowProps) {
  const { stage, day, slots, conflicts, performerLabel, selectedSlotId, onResizeSlot } = props;
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const { rangeText } = useScheduleFormat();
  // The row keeps no result of its own: once the resize ends, the bar goes back to the times in
  // `slots`, so the parent has to store the new ones.
  const { track, resize, press, pressKey, leave, isClick } = useBarResize(day, (done) => {
    const slot = resized(done, day);
    announce(`${performerLabel(slot)}, ${rangeText(slot)}`);
    onResizeSlot?.(slot);
  });

  return (
    <div
      ref={track}
      style={{ height: MEASURES.track }}
      className={cn(
        "tw:relative",
        !props.isLastRow && "tw:border-b tw:border-line",
        slots.some(({ id }) => id === selectedSlotId) && "tw:z-[1]",
      )}
    >
      <TimelineGrid tickCount={props.tickCount} />
      <NowLine leftPct={props.currentTimeLeftPct} />
      {barsOn(slots, day).map(({ slot, isLower, room, leftPct, widthPct }) => {
        // Being in conflict halves the bar's height, and `isLower` then picks the lane; without a
        // conflict the bar takes the whole track and `isLower` is ignored.
        const isConflicting = conflicts.has(slot.id);

        const isResizing = resize?.slot.id === slot.id;
        // The texts follow the preview too, so that the times on the bar agree with its edges
        // during a resize.
        const shown = isResizing ? resized(resize, day) : slot;
        // Minutes from the start of the track become percentages: a preview from 90 to 150 of 600
        // minutes gives a left of 15 and a width of 10. A start before the track is held at 0.
        const left = isResizing ? Math.max(0, (resize.previewStart / resize.totalMinutes) * 100) : leftPct;
        // The lower limit keeps a bar that is dragged very short visible.
        const width = isResizing
          ? Math.max(MIN_WIDTH_PCT, ((resize.previewEnd - resize.previewStart) / resize.totalMinutes) * 100)
          : widthPct;
        const label = performerLabel(slot);
        // The text for an ordinary bar: the set type, or the times if that is blank. A resize
        // shows the times instead, and a conflict its badge, in that order of precedence.
        const quiet = slot.setType.trim() || rangeText(shown);
        return (
          <PerformanceTimelineBar
            key={slot.id}
            density="gantt"
            label={label}
            secondaryLabel={isResizing ? rangeText(shown) : isConflicting ? t("conflicts.badge") : quiet}
            tooltip={`${label} · ${rangeText(shown)}`}
            stageColor={stage.color}
            left={`${left}%`}
            width={`${width}%`}
            isSelected={slot.id === selectedSlotId}
            isResizing={isResizing}
            textRoom={isResizing ? 1 : room}
            isFlat={isConflicting}
            className={LANES[!isConflicting ? "whole" : isLower ? "lower" : "upper"]}
            onClick={(event) => isClick(event) && props.onEditSlot(slot)}
            onResizeStart={onResizeSlot && ((event, edge) => press(event, slot, edge))}
            onKeyDown={onResizeSlot && ((event) => pressKey(event, slot))}
            onBlur={leave}
          />
        );
      })}
    </div>
  );
});
