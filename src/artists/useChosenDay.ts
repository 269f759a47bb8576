import { useState } from "react";
import { useNow } from "@/kit/status/useNow";
import { dayNow } from "./event-clock";

/** The day that somebody chooses on a page that may stay open. The next morning, it opens again as for whoever has just come. */
export function useChosenDay() {
  const [choice, setChoice] = useState<{ day: string; on: string }>();
  useNow(60_000);
  const choose = (day: string) => setChoice({ day, on: dayNow() });
  return [choice?.on === dayNow() ? choice.day : undefined, choose] as const;
}
