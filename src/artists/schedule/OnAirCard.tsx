/*
 * Draws a small button that floats over the timeline and names the set that is on now, with its
 * type and its times. The place and the label are worked out by the parent and come in as props; a
 * click hands the slot back to it.
 */
import { useTranslation } from "react-i18next";
import { StatusDot } from "@/kit/badges/StatusDot";
import type { TimeSlotRecord } from "../programming-items";
import { MEASURES, type OnAir } from "./timeline";
import { useScheduleFormat } from "./useScheduleFormat";

interface OnAirCardProps extends OnAir {
  label: string;
  /** Its lower edge stands at `top`, so that it hides no other set. */
  style: { left: string; top: number };
  onOpen: (slot: TimeSlotRecord) => void;
}

/** The set that is on now, floating over its bar. */
export function OnAirCard({ stage, slot, label, style, onOpen }: OnAirCardProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "schedule" });
  const { rangeText } = useScheduleFormat();
  // The translate class lifts the button by its full height, which is what makes `top` its lower
  // edge. A blank set type drops out together with its separator.
  return (
    <button
      type="button"
      style={{ ...style, maxWidth: MEASURES.cardWidth }}
      className="tw:absolute tw:z-[2] tw:flex tw:h-4.5 tw:-translate-y-full tw:items-center tw:gap-1.5 tw:rounded-tag tw:bg-ink tw:px-1.5 tw:text-2xs tw:whitespace-nowrap tw:text-white tw:shadow-floating"
      onClick={() => onOpen(slot)}
    >
      <StatusDot size="xs" color={stage.color} />
      <strong className="tw:font-semibold">{t("onAir")}</strong>
      <span className="tw:truncate">{[label, slot.setType.trim()].filter(Boolean).join(" · ")}</span>
      <span>{rangeText(slot)}</span>
    </button>
  );
}
