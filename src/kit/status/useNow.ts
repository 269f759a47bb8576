import { lightFormat } from "date-fns";
import { useEffect, useState, useSyncExternalStore } from "react";

/** Also as soon as the page is seen again: while a computer sleeps, its timers stand still. */
function onEach(ms: number, tell: () => void) {
  const timer = setInterval(tell, ms);
  document.addEventListener("visibilitychange", tell);
  return () => {
    clearInterval(timer);
    document.removeEventListener("visibilitychange", tell);
  };
}

/** The time in milliseconds, read anew every so often, for texts such as "2 minutes ago". */
export function useNow(everyMs: number): number {
  const [now, setNow] = useState(Date.now);
  useEffect(() => onEach(everyMs, () => setNow(Date.now())), [everyMs]);
  return now;
}

const onEachMinute = (tell: () => void) => onEach(60_000, tell);

/** The viewer's day as "2027-06-12". What uses this is drawn anew after midnight, on a page that stays open. */
export const useToday = (): string => useSyncExternalStore(onEachMinute, () => lightFormat(new Date(), "yyyy-MM-dd"));
