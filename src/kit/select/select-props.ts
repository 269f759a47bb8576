import type { CSSProperties, ReactNode } from "react";
import type { FloatingLayerProps } from "../popups/FloatingLayer";
import type { SelectOption } from "./select-options";
import type { SelectOptionState } from "./SelectOptionContent";

export interface SelectCommonProps<Option extends SelectOption> {
  options: readonly Option[];
  /** The field itself is a search input. */
  isSearchable?: boolean;
  /** A search input at the top of the menu. */
  isDropdownSearchable?: boolean;
  /** Off when the caller filters the options itself. */
  filterOptions?: boolean;
  onSearchChange?: (text: string) => void;
  /** What is typed stands as it is, such as a new name: Tab takes no choice that only resembles it. */
  keepsTyped?: boolean;
  /** A search text that the caller holds. */
  inputValue?: string;
  minSearchLength?: number;
  clearSearchOnOpen?: boolean;
  /** Whether emptying the search text of a clearable select clears its choice. */
  clearOnEmptySearch?: boolean;
  isClearable?: boolean;
  isLoading?: boolean;
  closeMenuOnSelect?: boolean;
  noOptionsMessage?: string;
  onOpenChange?: (isOpen: boolean) => void;
  onBlur?: () => void;
  placeholder?: string;
  label?: ReactNode;
  icon?: ReactNode;
  formatOptionLabel?: (option: Option) => ReactNode;
  renderOption?: (option: Option, state: SelectOptionState) => ReactNode;
  wrapLabels?: boolean;
  /** The element that the menu belongs to, such as a modal's body: its bottom limits the menu's height. */
  menuContainer?: FloatingLayerProps["container"];
  menuClassName?: string;
  size?: "default" | "sm" | "xs";
  variant?: "default" | "ghost";
  error?: ReactNode;
  disabled?: boolean;
  id?: string;
  name?: string;
  ariaLabel?: string;
  ariaLabelledBy?: string;
  ariaDescribedBy?: string;
  className?: string;
  style?: CSSProperties;
  labelClass?: string;
  labelTitleClass?: string;
  "data-walkthrough"?: string;
}

interface SingleProps<Option> {
  isMulti?: false;
  value?: NoInfer<Option> | null;
  onChange?: (option: Option | null) => void;
}

interface MultiProps<Option> {
  isMulti: true;
  value?: readonly NoInfer<Option>[] | null;
  onChange?: (options: Option[]) => void;
}

export type SelectProps<Option extends SelectOption> = SelectCommonProps<Option> &
  (SingleProps<Option> | MultiProps<Option>);
