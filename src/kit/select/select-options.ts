import { beginsWith, searchFor } from "../values/typed-search";

export interface SelectOption {
  /** The value "" is the empty choice. */
  value: string | number;
  label: string;
  disabled?: boolean;
  /** The title of the options after it, up to the next one. */
  isGroupHeader?: boolean;
  /** Makes it a command, which runs in place of being chosen. Without a value, as "Load more", it leaves the menu open. */
  onPress?: () => void;
}

/** The options whose label has the typed words, each group with its header, and no group without a match. */
export function filterSelectOptions<Option extends SelectOption>(options: readonly Option[], text: string): Option[] {
  const isFound = searchFor(text);
  const kept: Option[] = [];
  let header: Option | undefined;
  for (const option of options) {
    if (option.isGroupHeader) {
      header = option;
    } else if (isFound(option.label)) {
      if (header) kept.push(header);
      header = undefined;
      kept.push(option);
    }
  }
  return kept;
}

interface MenuConditions {
  isOpen: boolean;
  isSearchable: boolean;
  isDropdownSearchable: boolean;
  minSearchLength: number;
  query: string;
  optionCount: number;
  matchCount: number;
}

/** Whether an open select has anything to show: a search that hasn't begun opens no empty list. */
export function hasMenu(select: MenuConditions): boolean {
  if (!select.isOpen) return false;
  if (!select.isSearchable && !select.isDropdownSearchable) return true;
  if (select.query.length < select.minSearchLength) return false;
  if (select.isSearchable && select.optionCount === 0 && select.query === "") return false;
  return select.matchCount > 0 || (select.isSearchable ? select.query !== "" : select.isDropdownSearchable);
}

const isChoosable = (option: SelectOption | undefined): boolean =>
  option !== undefined && !option.disabled && !option.isGroupHeader;

/** The next option that can be chosen, from an index on in one direction; the index itself when there is none. */
export function nextChoosable(options: readonly SelectOption[], from: number, step: 1 | -1): number {
  for (let index = from + step; index >= 0 && index < options.length; index += step) {
    if (isChoosable(options[index])) return index;
  }
  return isChoosable(options[from]) ? from : -1;
}

/** The option that Enter takes after a search: the first that begins as typed, or has a word that does, or else the first. */
export function firstFound(options: readonly SelectOption[], text: string): number {
  const begins = beginsWith(text);
  const indexOf = (isMeant: (label: string) => boolean) =>
    options.findIndex((option) => isChoosable(option) && isMeant(option.label));
  const found = [indexOf(begins), indexOf((label) => label.split(" ").some(begins))].find((index) => index >= 0);
  return found ?? nextChoosable(options, -1, 1);
}
