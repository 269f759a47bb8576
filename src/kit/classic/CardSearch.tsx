/*
 * Wraps the kit's `Input` as a search box whose text is held by the caller. Typing reports through
 * `onChange`, while `onSubmit` gets the current `value` from either Enter or the button at the
 * end.
 */
import type { ChangeEvent, CSSProperties, KeyboardEvent } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { isComposingKey } from "../browser/composing";
import { cn } from "../cn";
import { Icon } from "../icons/Icon";
import { Input, type InputProps } from "../inputs/Input";

interface CardSearchProps extends Omit<InputProps, "value" | "onChange" | "onSubmit"> {
  value?: string;
  onChange: (text: string, event: ChangeEvent<HTMLInputElement>) => void;
  /**
   * The event comes only with Enter; a press on the button passes the text alone.
   */
  onSubmit?: (text: string, event?: KeyboardEvent) => void;
  style?: CSSProperties;
}

/** A search that runs on Enter or a press on its magnifier. */
export function CardSearch({
  value = "",
  onChange,
  onSubmit,
  placeholder,
  className,
  style,
  ...rest
}: CardSearchProps) {
  const { t } = useTranslation();
  // Also serves as the accessible name, unless the caller passes an `aria-label`.
  const hint = placeholder ?? t("searchPlaceholder");
  return (
    <div style={style} className={cn("tw:min-w-65", className)}>
      <Input
        aria-label={hint}
        {...rest}
        value={value}
        placeholder={hint}
        onChange={(event) => onChange(event.target.value, event)}
        onKeyDown={(event) => {
          // This handler replaces the one in `rest`, so the caller's has to be called by hand.
          rest.onKeyDown?.(event);
          // An Enter that confirms a word in an input method, as in Japanese, must not start the
          // search.
          if (event.key !== "Enter" || isComposingKey(event)) return;
          // Keeps Enter from also submitting a form around the field.
          event.preventDefault();
          onSubmit?.(value, event);
        }}
        endIcon={
          <Button
            variant="transparent"
            size="fit-compact"
            aria-label={t("search")}
            disabled={rest.disabled}
            onClick={() => onSubmit?.(value)}
            startIcon={<Icon name="input-search" />}
          />
        }
      />
    </div>
  );
}
