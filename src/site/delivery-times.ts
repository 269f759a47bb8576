// What the organiser's arrivals and an outside team's own page both tell of a delivery.
import { id, optional, text } from "@/kernel/api/record";
import { useSectionLabels } from "@/workspace/useSectionLabels";

/** A time at which vehicles can arrive. */
export const deliveryTimeFields = {
  id,
  day: text,
  /** On the event's own clock. */
  startTime: text,
  endTime: text,
  label: optional(text),
};

export const deliveryDetailFields = {
  vehicle: optional(text),
  vehiclePlate: optional(text),
  carrier: optional(text),
  driverPhone: optional(text),
  contents: optional(text),
};
export type DeliveryDetails = Record<keyof typeof deliveryDetailFields, string | null>;

/** Its details as a form takes them. */
export const draftOfDelivery = (details: Partial<DeliveryDetails> = {}) => ({
  contents: details.contents ?? "",
  vehicle: details.vehicle ?? "",
  vehiclePlate: details.vehiclePlate ?? "",
  carrier: details.carrier ?? "",
  driverPhone: details.driverPhone ?? "",
});

interface DeliveryTime {
  day: string;
  startTime: string;
  endTime: string;
  label: string | null;
}

export function useDeliveryTimeLabels() {
  const labels = useSectionLabels("eventDeliveries");
  const dayLabel = (day: string) => labels.format.shortDay(day, { fallback: day });
  const timesLabel = ({ startTime, endTime }: Pick<DeliveryTime, "startTime" | "endTime">) =>
    labels.format.clockRange(startTime, endTime);
  return {
    ...labels,
    dayLabel,
    timesLabel,
    windowLabel: ({ label, day, ...times }: DeliveryTime): string =>
      [label, `${dayLabel(day)}, ${timesLabel(times)}`].filter(Boolean).join(" · "),
  };
}
