/*
 * Lets callers that keep a search as a list of strings use a field that works with a single text,
 * joining the list on the way in.
 */
import { useTranslation } from "react-i18next";
import { isComposingKey } from "../../browser/composing";
import { SearchInput } from "../../inputs/SearchInput";

interface LegacySearchBarProps {
  value?: readonly string[];
  placeholder?: string;
  autoFocus?: boolean;
  /** Given a list that holds the text, or an empty one. */
  onSearchChange: (search: string[]) => void;
}

export function LegacySearchBar({ value = [], placeholder, onSearchChange, ...rest }: LegacySearchBarProps) {
  const { t } = useTranslation();
  const report = (text: string) => onSearchChange(text ? [text] : []);
  return (
    <SearchInput
      {...rest}
      size="sm"
      value={value.join("")}
      placeholder={placeholder ?? t("search")}
      onChange={report}
      onKeyDown={(event) => {
        // An Enter for which isComposingKey holds is left alone. Other presses of Enter lose their
        // default action and report the current text again, even unchanged.
        if (event.key !== "Enter" || isComposingKey(event)) return;
        event.preventDefault();
        report(event.currentTarget.value);
      }}
    />
  );
}
