/*
 * An input for the slug at the end of an address, which can follow a suggestion until the user
 * steps in. The parent holds the slug: the suggestion hook and the typing both report through
 * onChange, and the new value comes back as a prop. Focusing or editing the input ends the
 * following. The field itself remembers just the value it was mounted with, to tell when a saved
 * address is being changed.
 */
import { useState, type ReactNode } from "react";
import { AutoSlugFieldLabel, type SlugLabelParts } from "./AutoSlugFieldLabel";
import { cn } from "../cn";
import { FormControl } from "./FormControl";
import { FormControlLabel } from "./FormControlLabel";
import { cleanedTyping } from "../inputs/cleaned-typing";
import { Input, type InputProps } from "../inputs/Input";
import { cleanTypedSlug } from "../values/slug";
import { useAutoSlug } from "./useAutoSlug";

interface AutoSlugFieldProps {
  value: string;
  onChange: (slug: string) => void;
  /** What the slug follows until the user takes over, such as the event's name. */
  suggestion?: string | null;
  separator?: string;
  /** Signs that may be typed besides letters, digits and the separator. */
  otherSigns?: string;
  label?: string | ((parts: SlugLabelParts) => ReactNode);
  baseUrl?: string;
  error?: ReactNode;
  hint?: ReactNode;
  /** In its place once a saved address, which people have links to, is changed. */
  changedHint?: ReactNode;
  id?: string;
  required?: boolean;
  inputProps?: InputProps;
  onUserEdit?: () => void;
  className?: string;
}

export function AutoSlugField({
  value,
  onChange,
  suggestion,
  separator = "-",
  otherSigns,
  label,
  baseUrl = "",
  error,
  hint,
  changedHint,
  id = "auto-slug-field",
  required = false,
  inputProps,
  onUserEdit,
  className,
}: AutoSlugFieldProps) {
  const stopFollowing = useAutoSlug({ value, suggestion, separator, onChange });
  // Keeps the value of the first render. A slug that arrives later isn't taken as the saved one,
  // so mount the field once its data is there.
  const [saved] = useState(value);
  // A new entry starts empty and never counts as changed. With "summer" saved, "summer-2" does,
  // and typing "summer" again brings the usual hint back.
  const isChanged = !!saved && value !== saved;
  // The two are joined as they are, so baseUrl has to bring its own closing slash. A label
  // function gets an empty label here and supplies its own.
  const parts = { id, label: "", fullUrl: baseUrl + value, required };

  function drawLabel(): ReactNode {
    if (typeof label === "function") return label(parts);
    if (!label) return null;
    if (baseUrl) return <AutoSlugFieldLabel {...parts} label={label} />;
    return (
      <FormControlLabel htmlFor={id} required={required}>
        {label}
      </FormControlLabel>
    );
  }

  return (
    <FormControl label={drawLabel()} error={error} hint={(isChanged && changedHint) || hint} className={className}>
      <div className="tw:flex tw:min-w-0">
        {baseUrl && (
          <span className="tw:hidden tw:max-w-3/5 tw:shrink-0 tw:items-center tw:rounded-l-control tw:border tw:border-r-0 tw:border-line-field tw:bg-canvas tw:px-3 tw:text-ink-soft tw:sm:flex">
            <span className="tw:truncate">{baseUrl}</span>
          </span>
        )}
        <Input
          autoComplete="off"
          autoCapitalize="none"
          spellCheck={false}
          aria-required={required || undefined}
          {...inputProps}
          id={id}
          value={value}
          className={cn(baseUrl && "tw:sm:rounded-l-none", inputProps?.className)}
          onFocus={(event) => {
            // Stops before the first key, or a new suggestion could replace the text under the
            // cursor. The handler overrides the one in inputProps, which is why that one is called
            // by hand.
            stopFollowing();
            inputProps?.onFocus?.(event);
          }}
          {...cleanedTyping(
            (text) => cleanTypedSlug(text, separator, otherSigns),
            (slug) => {
              stopFollowing();
              onUserEdit?.();
              onChange(slug);
            },
          )}
        />
      </div>
    </FormControl>
  );
}
