import { useState, type ChangeEvent } from "react";
import { DAY, timeWriter } from "./date-texts";

/** The text of a time field: it applies on leaving, and one that doesn't read stays for correction. */
export function useTimeInput(
  chosen: number | null,
  locale: string,
  read: (typed: string) => number | null,
  onTime: (minutes: number) => void,
) {
  const written = chosen === null ? "" : timeWriter(locale)(chosen);
  const [typed, setTyped] = useState<{ text: string; over: string }>();
  const pending = typed?.over === written ? typed.text : undefined;

  function apply(): void {
    const minutes = pending ? read(pending) : null;
    if (minutes === null && pending) return;
    setTyped(undefined);
    if (minutes !== null) onTime(minutes % DAY);
  }

  return {
    value: pending ?? written,
    onChange: (event: ChangeEvent<HTMLInputElement>) => setTyped({ text: event.target.value, over: written }),
    onBlur: apply,
  };
}
