/*
 * Places a label at each tick of a day's axis by percentage, so the labels line up with the grid
 * below if both get the same tick count. Where the gaps are too narrow for the text, every other
 * label is left out.
 */
import { useTranslation } from "react-i18next";
import { cn } from "@/kit/cn";
import { Icon } from "@/kit/icons/Icon";
import { clockOf } from "../set-times";
import { useScheduleFormat } from "./useScheduleFormat";

interface TimelineTimeAxisProps {
  /** After midnight. */
  dayStartMinutes: number;
  dayEndMinutes: number;
  /** The axis is at least so wide. */
  stripWidthPx: number;
  tickCount: number;
  showBoundaryChevrons?: boolean;
}

/** Labels closer than this run into each other: "08:00", and "08:00 AM". */
const MIN_SPACING_PX = { short: 40, long: 80 };

/** The hours of a day over its tracks. */
export function TimelineTimeAxis(props: TimelineTimeAxisProps) {
  const { dayStartMinutes, dayEndMinutes, stripWidthPx, tickCount, showBoundaryChevrons = true } = props;
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule.timeline" });
  const { timeText } = useScheduleFormat();
  // At least 1, as a single tick would otherwise divide by zero.
  const steps = Math.max(1, tickCount - 1);
  // A sample shows which clock is in use: "08:00" has 5 characters, and anything longer carries an
  // addition such as AM.
  const isLong = timeText("08:00").length > 5;
  // 600 pixels over 12 steps leave 50 each, enough for short labels (40) but not for long ones
  // (80).
  const isTight = stripWidthPx / steps < MIN_SPACING_PX[isLong ? "long" : "short"];
  return (
    <div className="tw:relative tw:h-full tw:text-2xs tw:text-ink-soft tw:tabular-nums">
      {showBoundaryChevrons && <Icon name="chevron-left" size={12} className="tw:absolute tw:bottom-2.5 tw:-left-3" />}
      {Array.from({ length: tickCount }, (_, index) => {
        const isLast = index === tickCount - 1;
        // Odd places are dropped, but the last label stays even at an odd place, so that the end
        // of the axis is always marked.
        if (isTight && index % 2 && !isLast) return null;
        // With a day from 600 to 1320 and 12 steps, index 3 gives 600 + 180 = 780 minutes, which
        // is 13:00.
        const minutes = dayStartMinutes + Math.floor((index * (dayEndMinutes - dayStartMinutes)) / steps);
        // Labels are centred on their tick, except the first and the last, which are aligned
        // inwards so that they don't stick out of the axis.
        return (
          <span
            key={index}
            style={{ left: `${(index / steps) * 100}%` }}
            className={cn(
              "tw:absolute tw:bottom-2 tw:whitespace-nowrap",
              index > 0 && (isLast ? "tw:-translate-x-full" : "tw:-translate-x-1/2"),
            )}
          >
            {isLast ? t("later") : timeText(clockOf(minutes))}
          </span>
        );
      })}
      {showBoundaryChevrons && (
        <Icon name="chevron-right" size={12} className="tw:absolute tw:-right-3 tw:bottom-2.5" />
      )}
    </div>
  );
}
