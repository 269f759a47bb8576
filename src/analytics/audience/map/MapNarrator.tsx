/*
 * Shows the name of a new place over the map and fades it out again, going from "silent" or
 * "shown" to "due" and then "shown".
 */
import { useEffect, useRef, useState } from "react";
import { cn } from "@/kit/cn";

/**
 * Offsets are shares of the 3500 ms: visible by 280 ms, fading from 2975 ms.
 */
const FADE = { opacity: [0, 1, 1, 0], offset: [0, 0.08, 0.85, 1] };

/** Names the place that a map has moved to, for a moment. The first text is not told. */
export function MapNarrator({ text }: { text: string }) {
  const box = useRef<HTMLOutputElement>(null);
  const [told, setTold] = useState({ text, stage: "silent" as "silent" | "due" | "shown" });
  // Set during render; the texts then match, so it doesn't repeat.
  if (told.text !== text) setTold({ text, stage: "due" });

  useEffect(() => {
    if (told.stage === "shown") box.current?.animate?.(FADE, 3500);
    if (told.stage !== "due") return;
    // A newer text clears this timer, so of quick changes only the last is told.
    const timer = setTimeout(() => setTold({ ...told, stage: "shown" }), 100);
    return () => clearTimeout(timer);
  }, [told]);

  return (
    <output
      ref={box}
      className={cn(
        "mapNarrator",
        told.stage === "shown" && "ani",
        "tw:pointer-events-none tw:absolute tw:top-4 tw:left-1/2 tw:max-w-[80%] tw:-translate-x-1/2 tw:truncate tw:rounded-full tw:bg-ink tw:px-4 tw:py-1.5 tw:text-lg tw:font-semibold tw:text-white tw:opacity-0",
      )}
    >
      {told.stage === "shown" && text}
    </output>
  );
}
