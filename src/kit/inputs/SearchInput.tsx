/*
 * Wraps the shared input as a search field with an icon and a clear button. Typing and clearing
 * take the same path, which updates the local text and tells the caller. The caller may leave
 * `value` alone, and the typed text still shows.
 */
import { useState, type KeyboardEventHandler } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { Icon } from "../icons/Icon";
import { Input } from "./Input";

export interface SearchInputProps {
  value?: string;
  onChange: (text: string) => void;
  placeholder?: string;
  onKeyDown?: KeyboardEventHandler<HTMLInputElement>;
  autoFocus?: boolean;
  size?: "default" | "sm";
  className?: string;
}

/** A search field that clears with one press. It keeps its own text and takes over `value` when that changes. */
export function SearchInput({ value = "", onChange, placeholder, className, ...rest }: SearchInputProps) {
  const { t } = useTranslation();
  const [text, setText] = useState(value);
  // The `value` last taken over, kept to tell a new one from the caller apart from what was typed
  // since.
  const [given, setGiven] = useState(value);
  if (given !== value) {
    // Setting state while rendering makes React render again at once, before the old text is
    // shown. Without this line the two would keep differing and the rendering would never settle.
    setGiven(value);
    setText(value);
  }

  function change(next: string) {
    setText(next);
    onChange(next);
  }

  // Serves as the placeholder and as the field's accessible name.
  const hint = placeholder ?? t("searchPlaceholder");
  return (
    <Input
      {...rest}
      type="search"
      inputClassName="tw:[&::-webkit-search-cancel-button]:hidden"
      value={text}
      placeholder={hint}
      aria-label={hint}
      onChange={(event) => change(event.target.value)}
      startIcon={<Icon name="input-search" size={16} />}
      endIcon={
        text && (
          <Button
            variant="transparent"
            size="fit-compact"
            aria-label={t("clearSearch")}
            onClick={(event) => {
              // Keeps the press from click handlers further up.
              event.stopPropagation();
              change("");
            }}
            startIcon={<Icon name="cross" size={16} />}
          />
        )
      }
      className={className}
    />
  );
}
