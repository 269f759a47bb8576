import { useRef, useState, type CSSProperties, type KeyboardEvent } from "react";
import { useTranslation } from "react-i18next";
import { isAbortError, isPassingFailure } from "@/kernel/api/failures";
import { isComposingKey } from "@/kit/browser/composing";
import { cn } from "@/kit/cn";
import { Input } from "@/kit/inputs/Input";

interface InlineEditTextProps {
  value: string;
  placeholder?: string;
  style?: CSSProperties;
  ariaLabel: string;
  onSave: (text: string) => unknown;
}

/** A text that a click makes a field. Enter or leaving it saves, Escape doesn't. */
export function InlineEditText({ value, placeholder, style, ariaLabel, onSave }: InlineEditTextProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "items" });
  const [typed, setTyped] = useState<string>();
  /** What the user began with. Once a colleague has changed that, it is saved as a change of this, and not of theirs. */
  const begun = useRef({ value, onSave });
  const lastSent = useRef<string>(undefined);
  /** The keyboard goes on from where it was. */
  const returnsFocus = useRef(false);

  async function finish(text: string | undefined): Promise<void> {
    setTyped(undefined);
    const edit = begun.current;
    if (text === undefined || text === edit.value) return;
    lastSent.current = text;
    try {
      await (value === edit.value ? onSave : edit.onSave)(text.trim());
    } catch (failure) {
      if (!isPassingFailure(failure) || isAbortError(failure) || lastSent.current !== text) return;
      begun.current = edit;
      // The field may be in use again.
      setTyped((now) => now ?? text);
    }
  }

  function finishByKey(event: KeyboardEvent): void {
    if (isComposingKey(event) || (event.key !== "Enter" && event.key !== "Escape")) return;
    event.preventDefault();
    event.stopPropagation();
    returnsFocus.current = true;
    void finish(event.key === "Enter" ? typed : undefined);
  }

  if (typed !== undefined)
    return (
      <Input
        size="sm"
        aria-label={ariaLabel}
        placeholder={placeholder}
        style={style}
        value={typed}
        // oxlint-disable-next-line jsx-a11y/no-autofocus -- the user has just asked for it; one whose saving failed takes no focus
        autoFocus={typed === value}
        onChange={({ target }) => setTyped(target.value)}
        onKeyDown={finishByKey}
        onBlur={() => !returnsFocus.current && void finish(typed)}
      />
    );
  return (
    <button
      type="button"
      aria-label={ariaLabel}
      style={style}
      ref={(button) => {
        if (button && returnsFocus.current) button.focus();
        returnsFocus.current = false;
      }}
      onClick={() => {
        begun.current = { value, onSave };
        setTyped(value);
      }}
      className={cn(
        "tw:rounded-control tw:text-left tw:wrap-anywhere tw:hover:bg-hover",
        !value && "tw:text-ink-faint",
      )}
    >
      {value || placeholder || t("clickToEdit")}
    </button>
  );
}
