/*
 * Turns load-in slots into labels and select options, with clock times in the event's time zone
 * where one is set.
 */
import { useVendorLabels } from "@/site/useTraderLabels";
import type { TraderPage } from "./trader-link";

/** Writes the times at which traders arrive, on the event's own clock. */
export function useLoadInTimes({ event, loadInSlots, loadInSlotId }: TraderPage) {
  const { t, instant, format } = useVendorLabels();
  const timeZone = event.timezone || undefined;
  const describe = ({ startsAt, endsAt, label }: TraderPage["loadInSlots"][number]) => {
    const until = format.momentClock(endsAt, { timeZone, fallback: "" });
    return [`${instant(startsAt, { timeZone })}–${until}`, label].filter(Boolean).join(" · ");
  };
  const options = loadInSlots.map((slot) => {
    // The slot with the id `loadInSlotId` stays selectable although full: if 3 and 4 are full and
    // `loadInSlotId` is 3, only 4 is disabled.
    const isFull = slot.isFull && slot.id !== loadInSlotId;
    const label = [describe(slot), isFull && t("portalPage.loadIn.full")].filter(Boolean).join(" · ");
    return { value: slot.id, label, disabled: isFull };
  });
  return { describe, options };
}
