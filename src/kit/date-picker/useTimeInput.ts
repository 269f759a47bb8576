import { useState, type ChangeEvent } from "react";
import { cleanTypedTime, readTypedTime, timeWriter } from "./date-texts";
import { minutesOfDay } from "./date-values";

/** The text of a time field: it applies on leaving, and one that doesn't read stays for correction. */
export function useTimeInput(value: Date | null, locale: string, onTime: (minutes: number) => void) {
  const written = value ? timeWriter(locale)(minutesOfDay(value)) : "";
  const [typed, setTyped] = useState<{ text: string; over: string }>();
  const pending = typed?.over === written ? typed.text : undefined;

  function apply(): void {
    // A day that was just picked has midnight until its time is typed.
    const minutes = pending ? readTypedTime(pending, (value && minutesOfDay(value)) || null, locale) : null;
    if (minutes === null && pending) return;
    setTyped(undefined);
    if (minutes !== null) onTime(minutes);
  }

  return {
    value: pending ?? written,
    onChange: (event: ChangeEvent<HTMLInputElement>) =>
      setTyped({ text: cleanTypedTime(event.target.value), over: written }),
    onBlur: apply,
  };
}
