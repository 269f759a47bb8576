import type { SelectOption } from "@/kit/select/Select";
import { SelectOptionContent } from "@/kit/select/SelectOptionContent";

/** Tells options of one name apart by a note, such as their day: beside the chosen name, and below the whole name in the menu. */
export const notedOptions = <Option extends SelectOption>(noteOf: (option: Option) => string | undefined) => ({
  formatOptionLabel: (option: Option) => (
    <span className="tw:flex tw:min-w-0 tw:items-baseline tw:gap-2">
      <span className="tw:truncate">{option.label}</span>{" "}
      <span className="tw:max-w-3/5 tw:shrink-0 tw:truncate tw:text-sm tw:text-ink-soft">{noteOf(option)}</span>
    </span>
  ),
  renderOption: (option: Option) => (
    <SelectOptionContent>
      <span className="tw:min-w-0 tw:flex-1 tw:wrap-anywhere">
        {option.label} <span className="tw:block tw:text-sm tw:text-ink-soft">{noteOf(option)}</span>
      </span>
    </SelectOptionContent>
  ),
});
