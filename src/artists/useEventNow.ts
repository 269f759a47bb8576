import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { formatZonedDateTime } from "@/kernel/format/zoned-time";
import { useNow } from "@/kit/status/useNow";

/** What the clocks at the event show, as "2027-06-12 21:30", wherever the viewer is. */
export function useEventNow(): string {
  const { timezone } = useOpenEvent();
  const now = useNow(15_000);
  return formatZonedDateTime(timezone || undefined, new Date(now)).slice(0, 16);
}
