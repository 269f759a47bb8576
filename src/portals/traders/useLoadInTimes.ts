import { useVendorLabels } from "@/site/useTraderLabels";
import type { TraderPage } from "./trader-link";

/** Writes the times at which traders arrive, on the event's own clock. */
export function useLoadInTimes({ event, loadInSlots }: Pick<TraderPage, "event" | "loadInSlots">) {
  const { instant, format } = useVendorLabels();
  const timeZone = event.timezone || undefined;
  const describe = ({ startsAt, endsAt, label }: TraderPage["loadInSlots"][number]) => {
    const until = format.momentClock(endsAt, { timeZone, fallback: "" });
    return [`${instant(startsAt, { timeZone })}–${until}`, label].filter(Boolean).join(" · ");
  };
  return { describe, options: loadInSlots.map((slot) => ({ value: slot.id, label: describe(slot) })) };
}
