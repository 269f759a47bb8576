/* oxlint-disable jsx-a11y/click-events-have-key-events -- a combobox: the input takes the keys */
import { useEffect, useEffectEvent, useId, useState, type KeyboardEvent, type ReactNode } from "react";
import { isComposingKey } from "../browser/composing";
import { cn } from "../cn";
import { FloatingLayer } from "../popups/FloatingLayer";
import { Input } from "./Input";
import { useEscape } from "../browser/useEscape";

/**
 * Counted without the spaces around the text: " ab " has two letters and leads to onClear, not to
 * a search.
 */
const LEAST_LETTERS = 3;
const SEARCH_DELAY_MS = 300;

interface AddressAutocompleteInputProps<Result> {
  value: string;
  onChange: (text: string) => void;
  onSearch?: (text: string) => void;
  /** The text has become too short to search for. */
  onClear?: () => void;
  /**
   * Shown as they come, without filtering by the text; the field can hide them, but only the
   * parent can empty them.
   */
  results?: readonly Result[];
  onPick?: (result: Result) => void;
  renderResult?: (result: Result, index: number) => ReactNode;
  placeholder?: string;
  disabled?: boolean;
  size?: "default" | "sm";
  startIcon?: ReactNode;
  id?: string;
  "aria-label"?: string;
  className?: string;
}

/** A text field that offers places while one types. */
export function AddressAutocompleteInput<Result extends object>({
  value,
  onChange,
  onSearch,
  onClear,
  results = [],
  onPick,
  renderResult = nameOverAddress,
  size = "sm",
  className,
  ...input
}: AddressAutocompleteInputProps<Result>) {
  const listId = useId();
  // State and not a ref, so that the field is drawn again once the element exists and the layer
  // gets its target.
  const [frame, setFrame] = useState<HTMLElement | null>(null);
  // An object, so that each change of the text restarts the effect below, even one that only adds
  // a space at the end.
  const [typed, setTyped] = useState({ text: "" });
  // Index of the option that the arrow keys have reached; -1 is none.
  const [active, setActive] = useState(-1);
  const [isDismissed, setDismissed] = useState(false);
  const isOpen = results.length > 0 && !isDismissed;
  useEscape(isOpen, () => setDismissed(true));

  // Only typing searches: a value that the screen sets after a pick must not bring the list back.
  const search = useEffectEvent((text: string) => onSearch?.(text));
  // Each new text clears the timer of the one before, so a search starts only after a pause of 300
  // ms. Unmounting clears it too.
  useEffect(() => {
    if (typed.text.length < LEAST_LETTERS) return;
    const timer = setTimeout(() => search(typed.text), SEARCH_DELAY_MS);
    return () => clearTimeout(timer);
  }, [typed]);

  function type(text: string) {
    onChange(text);
    setTyped({ text: text.trim() });
    setActive(-1);
    setDismissed(false);
    if (text.trim().length < LEAST_LETTERS) onClear?.();
  }

  function pick(result: Result) {
    // Drops a search that still waits for its delay, which would otherwise bring new results after
    // the pick.
    setTyped({ text: "" });
    setDismissed(true);
    onPick?.(result);
  }

  function steer(event: KeyboardEvent) {
    // While an input method is composing, Enter and the arrows belong to it.
    if (isComposingKey(event)) return;
    // Enter with no chosen option falls through to the return below, so it keeps its usual effect,
    // such as sending a form.
    const chosen = isOpen ? results[active] : undefined;
    if (event.key === "Enter" && chosen) pick(chosen);
    else if (results.length > 0 && (event.key === "ArrowDown" || event.key === "ArrowUp")) {
      // Wraps around at both ends. With three results, down goes from -1 to 0 and from 2 to 0; up
      // goes from -1 or 0 to 2.
      const next =
        event.key === "ArrowDown" ? (active + 1) % results.length : (active > 0 ? active : results.length) - 1;
      // An arrow key also reopens a dismissed list. Its options aren't in the page yet at that
      // moment, so the scrolling below is then skipped.
      setDismissed(false);
      setActive(next);
      document.getElementById(`${listId}-${next}`)?.scrollIntoView({ block: "nearest" });
    } else return;
    event.preventDefault();
  }

  // Leaving the input closes the list, so the list stops the mouse-down from taking the focus;
  // otherwise it would be gone before the click could pick. The options' ids must keep the form of
  // list id and index, which the scrolling and aria-activedescendant both rely on.
  return (
    <div ref={setFrame} className={className}>
      <Input
        {...input}
        size={size}
        role="combobox"
        autoComplete="off"
        aria-autocomplete="list"
        aria-expanded={isOpen}
        aria-controls={listId}
        aria-activedescendant={isOpen && results[active] ? `${listId}-${active}` : undefined}
        value={value}
        onChange={(event) => type(event.target.value)}
        onKeyDown={steer}
        onBlur={() => setDismissed(true)}
      />
      {isOpen && (
        <FloatingLayer show target={frame} placement="bottom-start" offsetValue={4}>
          <div
            id={listId}
            role="listbox"
            tabIndex={-1}
            style={{ width: frame?.offsetWidth }}
            onMouseDown={(event) => event.preventDefault()}
            className="tw:max-h-72 tw:overflow-y-auto tw:rounded-control tw:bg-surface tw:p-1 tw:shadow-floating"
          >
            {results.map((result, index) => (
              <div
                key={index}
                id={`${listId}-${index}`}
                role="option"
                tabIndex={-1}
                aria-selected={index === active}
                onClick={() => pick(result)}
                className={cn(
                  "tw:cursor-pointer tw:rounded-tag tw:px-2.5 tw:py-1.5 tw:hover:bg-hover",
                  index === active && "tw:bg-sunken",
                )}
              >
                {renderResult(result, index)}
              </div>
            ))}
          </div>
        </FloatingLayer>
      )}
    </div>
  );
}

/**
 * Used when the caller draws no results itself. A field that is missing or null leaves its line
 * empty.
 */
function nameOverAddress(result: object) {
  return (
    <>
      <div className="tw:truncate">{"name" in result && String(result.name ?? "")}</div>
      <div className="tw:truncate tw:text-xs tw:text-ink-soft">
        {"address" in result && String(result.address ?? "")}
      </div>
    </>
  );
}
