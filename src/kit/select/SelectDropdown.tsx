/* oxlint-disable jsx-a11y/interactive-supports-focus, jsx-a11y/click-events-have-key-events --
   the focus and the keys stay in the field, which names the focused option */
import { useMergeRefs } from "@floating-ui/react";
import { Search } from "lucide-react";
import type { KeyboardEvent, MouseEventHandler, ReactNode, Ref } from "react";
import { useTranslation } from "react-i18next";
import { cn } from "../cn";
import { globalInputReset } from "../element-resets";
import { FloatingLayer } from "../popups/FloatingLayer";
import type { SelectOption } from "./select-options";
import { SelectOptionContent, SelectOptionContext, type SelectOptionState } from "./SelectOptionContent";

/**
 * The caller holds everything the menu shows: choice, focus and search text come in as props, and
 * hovering, choosing and typing go back out through callbacks. The options are drawn as given, so
 * they must arrive already filtered.
 */
interface SelectDropdownProps<Option extends SelectOption> {
  /**
   * Begins the ids inside the menu: with "city" the list is "city_listbox" and the row at index 2
   * is "city_option_2". A field that names the focused option has to build the same ids.
   */
  id: string;
  field: HTMLElement | null;
  ref: Ref<HTMLDivElement>;
  options: readonly Option[];
  /**
   * Matched by Set.has, which is strict: a chosen "1" doesn't mark an option whose value is the
   * number 1.
   */
  chosen: ReadonlySet<Option["value"]>;
  /**
   * Counts through options with the group headers included. A negative number means that no option
   * is focused.
   */
  focusedIndex: number;
  isMulti: boolean;
  label?: string;
  /** Shown in place of options. */
  notice: string;
  /** The search field on top, where the menu has one. */
  search?: {
    text: string;
    onChange: (text: string) => void;
    /**
     * Gets Tab too, although Tab is the one key that also goes on to the handlers around the menu.
     */
    onKeyDown: (event: KeyboardEvent) => void;
    onMouseDown: MouseEventHandler<HTMLInputElement>;
    ref: Ref<HTMLInputElement>;
  };
  container?: Element | null;
  /**
   * The field's width in pixels. Without it the field is measured while rendering, and without a
   * field it counts as 0. A width of 200 gives a menu of 216, unless a class for the least or
   * greatest width overrules it.
   */
  width?: number;
  /**
   * An upper limit in pixels: the menu is lower still where --layer-room is smaller, or the
   * window's height where that variable isn't set.
   */
  maxHeight: number;
  className?: string;
  wrapLabels: boolean;
  isCompact: boolean;
  /**
   * A result of null or undefined falls back to the option's plain label.
   */
  formatOptionLabel?: (option: Option) => ReactNode;
  /**
   * Takes over the inside of a row, while the row keeps its role, ids and handlers. It is rendered
   * within the row's context, so it can place SelectOptionContent without passing it anything.
   */
  renderOption?: (option: Option, state: SelectOptionState) => ReactNode;
  /**
   * Called when the mouse moves over a row that isn't focused yet, so moving on within the same
   * row doesn't repeat it. Disabled rows report it too.
   */
  onHover: (index: number) => void;
  /**
   * Not called for a disabled option. An option with onPress arrives here like the others, and its
   * command isn't run by the menu, so the caller has to tell the two apart.
   */
  onChoose: (option: Option) => void;
}

/**
 * Lays the optional search field above a scrolling list, in a layer placed under the field.
 * Pressing the mouse in the list is prevented from moving the focus, so typing can go on after a
 * click on an option. The search input lies outside the list and can still take the focus.
 */
export function SelectDropdown<Option extends SelectOption>({
  id,
  field,
  ref,
  options,
  chosen,
  focusedIndex,
  isMulti,
  label,
  notice,
  search,
  container,
  width,
  maxHeight,
  className,
  wrapLabels,
  isCompact,
  formatOptionLabel,
  renderOption,
  onHover,
  onChoose,
}: SelectDropdownProps<Option>) {
  const { t } = useTranslation();
  // Runs without a search field as well, because hooks must be called in the same order in every
  // render. The first ref is then undefined.
  const attachSearch = useMergeRefs([search?.ref, globalInputReset]);
  // Wider than the field by the menu's own padding, so that options stand right under the chosen text.
  const menuWidth = (width ?? field?.offsetWidth ?? 0) + 16;

  return (
    <FloatingLayer
      show
      target={field}
      placement="bottom-start"
      offsetValue={4}
      containerPadding={8}
      container={container}
    >
      <div
        ref={ref}
        data-select-menu="true"
        style={{ width: menuWidth, maxHeight: `min(${maxHeight}px, var(--layer-room, 100vh))` }}
        className={cn(
          "tw:-ml-2 tw:flex tw:max-w-[calc(100vw-16px)] tw:flex-col tw:overflow-hidden tw:rounded-card tw:bg-surface tw:text-ink tw:shadow-floating tw:transition-opacity tw:duration-100 tw:starting:opacity-0",
          search ? "tw:min-w-56" : "tw:min-w-28",
          isCompact ? "tw:text-sm" : "tw:text-base",
          className,
        )}
      >
        {search && (
          <div className="tw:flex tw:shrink-0 tw:items-center tw:gap-2 tw:border-b tw:border-line tw:px-4 tw:text-ink-faint">
            <Search aria-hidden size={16} className="tw:shrink-0" />
            <input
              ref={attachSearch}
              id={`${id}dropdown_search`}
              value={search.text}
              placeholder={t("select.searchPlaceholder")}
              aria-label={t("select.searchPlaceholder")}
              aria-controls={`${id}_listbox`}
              aria-activedescendant={focusedIndex < 0 ? undefined : `${id}_option_${focusedIndex}`}
              autoComplete="off"
              onChange={(event) => search.onChange(event.target.value)}
              onMouseDown={search.onMouseDown}
              onKeyDown={(event) => {
                // Keeps typing in the menu from setting off key handlers further up the React
                // tree. Tab passes, so that whatever handles it around the menu still can.
                if (event.key !== "Tab") event.stopPropagation();
                search.onKeyDown(event);
              }}
              className="tw:h-10 tw:min-w-0 tw:flex-1 tw:bg-transparent tw:text-ink tw:pointer-coarse:text-lg"
            />
          </div>
        )}
        <div
          id={`${id}_listbox`}
          role="listbox"
          tabIndex={-1}
          aria-label={label}
          aria-multiselectable={isMulti || undefined}
          onMouseDown={(event) => event.preventDefault()}
          className="tw:min-h-0 tw:scroll-py-2 tw:overflow-y-auto tw:overscroll-contain tw:p-2 tw:outline-none"
        >
          {options.length === 0 && (
            <div role="status" className="tw:px-3 tw:py-2 tw:text-ink-soft">
              {notice}
            </div>
          )}
          {options.map((option, index) => {
            // A header has no option role, id or handlers, but it still takes up an index: under a
            // header at 0, the first option is number 1. The prefix in its key keeps it apart from
            // an option with the same value.
            if (option.isGroupHeader) {
              return (
                <div
                  key={`header ${option.value}`}
                  role="presentation"
                  className="tw:px-3 tw:pt-3 tw:pb-1 tw:text-xs tw:font-medium tw:text-ink-faint tw:first:pt-1"
                >
                  {option.label}
                </div>
              );
            }
            // One object feeds the row's attributes, its classes, renderOption and the context, so
            // they can't disagree. A command counts as not multiple even in a multiple select,
            // which spares it the tick box.
            const state = {
              isSelected: chosen.has(option.value),
              isDisabled: Boolean(option.disabled),
              isMulti: isMulti && !option.onPress,
              isFocused: index === focusedIndex,
            };
            return (
              <div
                key={option.value}
                id={`${id}_option_${index}`}
                role="option"
                aria-selected={state.isSelected}
                aria-disabled={state.isDisabled}
                data-select-option-index={index}
                onMouseMove={() => !state.isFocused && onHover(index)}
                onClick={() => !state.isDisabled && onChoose(option)}
                className={cn(
                  "tw:flex tw:cursor-pointer tw:items-center tw:gap-2 tw:rounded-control tw:px-3",
                  isCompact ? "tw:min-h-7 tw:py-0.5" : "tw:min-h-9 tw:py-1.5 tw:pointer-coarse:min-h-11",
                  option.onPress && "tw:font-medium tw:text-accent",
                  state.isFocused && "tw:bg-hover",
                  state.isSelected && (state.isFocused ? "tw:bg-accent-line/55" : "tw:bg-accent-soft"),
                  state.isFocused &&
                    "tw:forced-colors:bg-[Highlight] tw:forced-colors:text-[HighlightText] tw:forced-colors:forced-color-adjust-none",
                  state.isDisabled && "tw:cursor-not-allowed tw:opacity-50",
                )}
              >
                <SelectOptionContext
                  value={{ option, state, wrapLabels, label: formatOptionLabel?.(option) ?? option.label }}
                >
                  {renderOption ? renderOption(option, state) : <SelectOptionContent />}
                </SelectOptionContext>
              </div>
            );
          })}
        </div>
      </div>
    </FloatingLayer>
  );
}
