import { useSectionLabels } from "@/workspace/useSectionLabels";
import { shiftTimes } from "./shift-times";

type Time = string | null | undefined;

/** The texts that several small features of the site share. The event's own times are shown as they are written. */
export function useSmallItemsLabels() {
  const labels = useSectionLabels("eventSmallItems");
  const { format } = labels;
  const { timeLabel: clockLabel, dayLabel } = shiftTimes(format);
  return {
    ...labels,
    clockLabel,
    dayLabel,
    dayTimeLabel: (time: Time) => [dayLabel(time), clockLabel(time)].filter(Boolean).join(", "),
    /** When something happened, on the viewer's clock. */
    instantLabel: (instant: Time) => format.moment(instant, { fallback: "" }),
    countLabel: (count: number) => format.number(count),
  };
}
