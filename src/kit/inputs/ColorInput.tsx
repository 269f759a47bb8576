/*
 * Pairs the browser's colour picker with a text field, both fed from the same `value` and
 * reporting to the same `onChange`. The text may be half typed, so it is turned into a full colour
 * for the picker alone, while the field shows it as it stands.
 */
import { useId } from "react";
import { FormControl } from "../form/FormControl";
import { Input } from "./Input";

/** What the browser's picker takes: "#rrggbb". Black stands in for text that is no colour yet. */
function toPickerColor(text: string): string {
  // Spaces around the text, a leading "#" and capitals make no difference to the picker.
  const digits = text.trim().replace(/^#/, "").toLowerCase();
  // Short notation doubles its digits: "#1af" becomes "#11aaff".
  if (/^[\da-f]{3}$/.test(digits)) return `#${digits.replace(/./g, "$&$&")}`;
  // Eight digits carry transparency at the end, which is cut off: "11aaff80" becomes "#11aaff".
  return /^[\da-f]{6}([\da-f]{2})?$/.test(digits) ? `#${digits.slice(0, 6)}` : "#000000";
}

interface ColorInputProps {
  id?: string;
  label?: string;
  value: string;
  /**
   * Gets unfinished text too, so the caller has to check it before using it as a colour.
   */
  onChange: (value: string) => void;
  disabled?: boolean;
  error?: string;
  className?: string;
  ariaLabel?: string;
}

/** A colour that is picked or typed. */
export function ColorInput(props: ColorInputProps) {
  // The label points to the text field by this id, unless the caller gives one.
  const ownId = useId();
  const { id = ownId, label, value, onChange, disabled, error, className, ariaLabel = label } = props;
  return (
    <FormControl label={label} htmlFor={id} error={error} className={className}>
      <div className="tw:flex tw:items-center tw:gap-2">
        <input
          type="color"
          aria-label={ariaLabel}
          value={toPickerColor(value)}
          disabled={disabled}
          onChange={(event) => onChange(event.target.value)}
          className="tw:size-9 tw:shrink-0 tw:cursor-pointer tw:rounded-control tw:border tw:border-line-field tw:bg-surface tw:p-1 tw:disabled:cursor-not-allowed tw:disabled:opacity-50 tw:[&::-moz-color-swatch]:border-0 tw:[&::-webkit-color-swatch]:rounded-tag tw:[&::-webkit-color-swatch]:border-0 tw:[&::-webkit-color-swatch-wrapper]:p-0"
        />
        <Input
          id={id}
          aria-label={ariaLabel}
          value={value}
          disabled={disabled}
          spellCheck={false}
          // Style guides often leave the "#" out.
          onChange={(event) => onChange(event.target.value.replace(/^(?=[\da-f]{6}$)/i, "#"))}
          inputClassName="tw:font-mono tw:uppercase"
        />
      </div>
    </FormControl>
  );
}
