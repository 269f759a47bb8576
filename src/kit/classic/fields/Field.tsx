/*
 * Joins an input with optional parts before and after it, under a label, a hint and an error.
 * Children are sorted by their component type, prefixes before the input and the others after. The
 * field keeps no copy of the value: typed text and the slug from `useAutoSlug` both reach the
 * caller through `onChange`, and the caller hands the new value back. Stepping works the same way,
 * with the arrow buttons and keys only calling the caller's two handlers.
 */
import { ChevronDown, ChevronUp } from "lucide-react";
import { Children, isValidElement, useId, useRef, type ComponentProps, type ReactNode } from "react";
import { Button, type ButtonProps } from "../../actions/Button";
import { cn } from "../../cn";
import { FormControl } from "../../form/FormControl";
import { Input, type InputProps } from "../../inputs/Input";
import { cleanTypedSlug } from "../../values/slug";
import { useAutoSlug } from "../../form/useAutoSlug";

export interface FieldProps extends Omit<InputProps, "size"> {
  label?: ReactNode;
  hint?: ReactNode;
  touched?: boolean;
  size?: "default" | "large" | "small" | "sm";
  /** The text is a slug that follows `suggestion` until the user takes over. */
  isAutoSlug?: boolean;
  separator?: string;
  suggestion?: string | null;
  isNumberInput?: boolean;
  handleIncrease?: () => void;
  handleDecrease?: () => void;
  /** The parts before and after the input: `Field.PrefixAddon`, `Field.SuffixButton` and their like. */
  children?: ReactNode;
}

/** Changes the text the way typing does, so that the screen's handler gets a true change event. */
function typeInto(input: HTMLInputElement | null, text: string): void {
  // The call is queued, so the input may be gone by the time it runs.
  if (!input) return;
  // Uses the prototype's setter, past the one React puts on the input itself. With a plain
  // `input.value = text`, React would already know the new text and take the event below for no
  // change.
  Reflect.set(HTMLInputElement.prototype, "value", text, input);
  input.dispatchEvent(new Event("input", { bubbles: true }));
}

export function Field({
  label,
  hint,
  error,
  touched = false,
  required,
  size,
  isAutoSlug = false,
  separator = "-",
  suggestion,
  isNumberInput = false,
  handleIncrease,
  handleDecrease,
  className,
  children,
  id: givenId,
  ...rest
}: FieldProps) {
  const ownId = useId();
  const id = givenId ?? ownId;
  const row = useRef<HTMLDivElement>(null);
  // Called without `isAutoSlug` too, since hooks must run in the same order on each draw; the
  // missing suggestion is what turns it off.
  const stopFollowing = useAutoSlug({
    value: String(rest.value ?? ""),
    suggestion: isAutoSlug ? suggestion : undefined,
    separator,
    // React hears no event that is sent while it is still drawing.
    onChange: (slug) => queueMicrotask(() => typeInto(row.current?.querySelector("input") ?? null, slug)),
  });

  const parts = Children.toArray(children);
  // Looks only at the element's own type, so a prefix inside a fragment or another component lands
  // after the input.
  const isPrefix = (part: unknown) => isValidElement(part) && (part.type === PrefixAddon || part.type === PrefixButton);
  // `disabled` stops a step but `readOnly` doesn't, so a field can be closed to typing and still
  // be stepped.
  const step = (handle?: () => void) => () => !rest.disabled && handle?.();

  // In the input below, `id`, `size` and the handlers come after `rest`, so they win, and each
  // handler calls the caller's own as well.
  return (
    <FormControl
      label={label}
      htmlFor={id}
      required={required}
      hint={hint}
      error={touched && error}
      className={className}
    >
      <div
        ref={row}
        className="tw:flex tw:min-w-0 tw:*:not-first:-ml-px tw:*:not-first:rounded-l-none tw:*:not-last:rounded-r-none tw:*:focus-within:z-1"
      >
        {parts.filter(isPrefix)}
        <Input
          endIcon={
            isNumberInput && <Arrows disabled={rest.disabled} up={step(handleIncrease)} down={step(handleDecrease)} />
          }
          {...rest}
          id={id}
          size={size === "small" || size === "sm" ? "sm" : "default"}
          inputClassName={cn(
            isNumberInput && "tw:[appearance:textfield] tw:[&::-webkit-inner-spin-button]:appearance-none",
            rest.inputClassName,
          )}
          onFocus={(event) => {
            // Focus alone counts as taking over, before any key is pressed. `typeInto` doesn't
            // focus the input, so following doesn't end itself.
            stopFollowing();
            rest.onFocus?.(event);
          }}
          onKeyDown={(event) => {
            rest.onKeyDown?.(event);
            if (!isNumberInput || (event.key !== "ArrowUp" && event.key !== "ArrowDown")) return;
            // Keeps the browser from moving the cursor or stepping a number input itself, which
            // would add to the handler's step.
            event.preventDefault();
            (event.key === "ArrowUp" ? handleIncrease : handleDecrease)?.();
          }}
          onChange={(event) => {
            const clean = isAutoSlug ? cleanTypedSlug(event.target.value, separator, "_") : event.target.value;
            // The caller reads the text from the event's target, so the cleaned slug has to be
            // there before its handler runs.
            if (clean !== event.target.value) event.target.value = clean;
            rest.onChange?.(event);
          }}
        />
        {parts.filter((part) => !isPrefix(part))}
      </div>
    </FormControl>
  );
}

/** For the pointer only: the keyboard has its own arrows. */
function Arrows({ disabled, up, down }: { disabled?: boolean; up: () => void; down: () => void }) {
  // Out of the tab order because the span is `aria-hidden`: a focusable button in there would be a
  // stop that screen readers can't announce.
  const shared = { variant: "transparent", size: "fit-compact", tabIndex: -1, disabled } as const;
  return (
    <span aria-hidden className="tw:-mr-1.5 tw:flex tw:gap-0.5">
      <Button {...shared} onClick={down} startIcon={<ChevronDown size={16} />} />
      <Button {...shared} onClick={up} startIcon={<ChevronUp size={16} />} />
    </span>
  );
}

function SuffixAddon({ className, ...rest }: ComponentProps<"div">) {
  return (
    <div
      {...rest}
      className={cn(
        "input-group-addon tw:flex tw:max-w-3/5 tw:shrink-0 tw:items-center tw:truncate tw:rounded-control tw:border tw:border-line-field tw:bg-canvas tw:px-3 tw:text-ink-soft",
        className,
      )}
    />
  );
}

function SuffixButton({ className, ...rest }: ButtonProps) {
  return <Button variant="tertiary" {...rest} className={cn("tw:h-auto tw:shrink-0", className)} />;
}

// The same parts under other names, by which the field knows where they go.
const PrefixAddon = (props: ComponentProps<"div">) => <SuffixAddon {...props} />;
/**
 * Must stay a component of its own. As a plain alias it would equal `SuffixButton`, and `isPrefix`
 * would then move suffix buttons to the front as well.
 */
const PrefixButton = (props: ButtonProps) => <SuffixButton {...props} />;

Field.PrefixAddon = PrefixAddon;
Field.PrefixButton = PrefixButton;
Field.SuffixAddon = SuffixAddon;
Field.SuffixButton = SuffixButton;
