import { formatZonedDateTime } from "@/kernel/format/zoned-time";
import { shiftClock } from "@/kernel/format/wall-clock";
import { useNow } from "@/kit/status/useNow";
import type { LiveShowDay } from "./cues";

interface ReadDay {
  data?: Pick<LiveShowDay, "now">;
  dataUpdatedAt: number;
}

/** What the clocks at the event show, as "2027-06-12 21:30:00", the same for everybody who follows the running show. */
export function useLiveNow({ data, dataUpdatedAt }: ReadDay, timezone: string | null | undefined): string {
  const viewerNow = useNow(1000);
  // The viewer's own clock may be wrong, but it does tell how long ago the day was read.
  return data?.now
    ? shiftClock(data.now, { minutes: Math.max(0, viewerNow - dataUpdatedAt) / 60_000 })
    : formatZonedDateTime(timezone || undefined, new Date(viewerNow));
}
