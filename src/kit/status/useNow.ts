import { lightFormat } from "date-fns";
import { useEffect, useState, useSyncExternalStore } from "react";

/** The time in milliseconds, read anew every so often, for texts such as "2 minutes ago". */
export function useNow(everyMs: number): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => {
    const timer = setInterval(() => setNow(Date.now()), everyMs);
    return () => clearInterval(timer);
  }, [everyMs]);
  return now;
}

function onEachMinute(tell: () => void) {
  const timer = setInterval(tell, 60_000);
  return () => clearInterval(timer);
}

/** The viewer's day as "2027-06-12". What uses this is drawn anew after midnight, on a page that stays open. */
export const useToday = (): string => useSyncExternalStore(onEachMinute, () => lightFormat(new Date(), "yyyy-MM-dd"));
