/*
 * Lets one or several options be chosen by pointer, arrows or typing. The caller holds the choice:
 * each render derives the chosen options, the visible ones and the focused index from the props
 * and a little state, and `choose` and `clear` just report. Keys go through `handleKey`, whether
 * pressed in the field, in the menu's search or at a chip. Two refs carry what must be known at
 * once, without a render: whether Tab may take the focused option, and whether typing starts a new
 * search.
 */
import { ChevronDown, X } from "lucide-react";
import { useEffect, useId, useLayoutEffect, useRef, useState } from "react";
import type { FocusEvent, KeyboardEvent, MouseEvent } from "react";
import { useTranslation } from "react-i18next";
import { isComposingKey } from "../browser/composing";
import { plainLetters } from "../values/slug";
import { Chip } from "../badges/Chip";
import { cn } from "../cn";
import { spellOutIfCut } from "../display/spell-out-if-cut";
import { globalInputReset } from "../element-resets";
import { fieldFrame, fieldText } from "../inputs/field-frame";
import { readGiven } from "../popups/FloatingLayer";
import { isInvalid, useFieldAria } from "../form/form-field-context";
import { FormControlLabel } from "../form/FormControlLabel";
import { filterSelectOptions, firstFound, hasMenu, nextChoosable, type SelectOption } from "./select-options";
import type { SelectProps } from "./select-props";
import { SelectDropdown } from "./SelectDropdown";
import { useSelectDismissal } from "./useSelectDismissal";
import { useSelectMenuSizing } from "./useSelectMenuSizing";

export type { SelectOption };

export function Select<Option extends SelectOption>(props: SelectProps<Option>) {
  // `isMulti`, `value` and `onChange` stay on `props`, because a test of `props.isMulti` narrows
  // the types of the other two along with it.
  const {
    options,
    isSearchable = false,
    isDropdownSearchable = false,
    filterOptions = true,
    onSearchChange,
    keepsTyped = false,
    inputValue,
    minSearchLength = 0,
    clearSearchOnOpen = false,
    clearOnEmptySearch = true,
    isClearable = false,
    isLoading = false,
    closeMenuOnSelect = !props.isMulti,
    noOptionsMessage,
    onOpenChange,
    onBlur,
    placeholder,
    label,
    icon,
    formatOptionLabel,
    renderOption,
    wrapLabels = false,
    menuContainer,
    menuClassName,
    size = "default",
    variant,
    error,
    disabled = false,
    name,
    ariaLabel,
    ariaLabelledBy,
    ariaDescribedBy,
    className,
    style,
    labelClass,
    labelTitleClass,
  } = props;
  const { t } = useTranslation();
  const ownId = useId();
  const id = props.id ?? ownId;
  // State and not a ref, so that the sizing and the dropdown get the element in a new render once
  // it exists.
  const [field, setField] = useState<HTMLDivElement | null>(null);
  // The element with the role, which holds the focus while the menu is closed. It is the same as
  // `searchInput` in a searchable select, while with a search in the menu the two differ.
  const combobox = useRef<HTMLElement>(null);
  const searchInput = useRef<HTMLInputElement>(null);
  const menu = useRef<HTMLDivElement>(null);

  const [isOpen, setOpen] = useState(false);
  /** What was typed since the menu opened. */
  const [typed, setTyped] = useState<string>();
  // A wish, not the final index: at -1, or past the end of a shortened list, `focusedIndex` falls
  // back to the best match of the query.
  const [wantedIndex, setFocusedIndex] = useState(-1);
  /** What was typed has led to a choice, and stays selected, so that what is typed next begins a new search. */
  const isAnswered = useRef(false);
  /** The focused option was typed or reached by the arrows: Tab takes it, as in the browser's own lists. */
  const isAimed = useRef(false);
  // Letters typed at a field without a text input, and the time of the last one.
  const typeahead = useRef({ text: "", at: 0 });

  // One list for both kinds, so what follows needn't tell them apart.
  const chosen: Option[] = props.isMulti ? [...(props.value ?? [])] : props.value ? [props.value] : [];
  const chosenValues = new Set(chosen.map((option) => option.value));
  const chosenOption = props.isMulti ? undefined : chosen[0];
  // The label from the options wins over the one in the value. The latter serves for a choice that
  // the options don't have, such as an earlier server result.
  const chosenLabel = chosenOption
    ? (options.find((option) => option.value === chosenOption.value)?.label ?? chosenOption.label)
    : "";

  // The caller's text goes before the typed one, even when it is "".
  const query = inputValue ?? typed ?? "";
  // With `filterOptions` off the options stay as given, for a caller that searches by itself.
  const isFiltered = filterOptions && query !== "" && (isSearchable || isDropdownSearchable);
  const shown = isFiltered ? filterSelectOptions(options, query) : options;
  // A search begins at its best match, also among options that arrive after it was typed.
  const focusedIndex = shown[wantedIndex] ? wantedIndex : isOpen && query ? firstFound(shown, query) : -1;
  const isMenuShown = hasMenu({
    isOpen,
    isSearchable,
    isDropdownSearchable,
    minSearchLength,
    query,
    optionCount: options.length,
    matchCount: shown.length,
  });

  const menuBody = readGiven(menuContainer);
  const sizing = useSelectMenuSizing(isOpen, field, menuBody === globalThis.document?.body ? null : menuBody);

  const open = ({ byTyping = false } = {}) => {
    // Asks the element as well, since a disabled fieldset around it switches it off without the
    // `disabled` prop.
    if (isOpen || combobox.current?.matches(":disabled")) return;
    setOpen(true);
    isAimed.current = false;
    // Starts at the first option that is chosen already, otherwise at the first that can be
    // chosen.
    const current = options.findIndex((option) => chosenValues.has(option.value));
    setFocusedIndex(current >= 0 ? current : nextChoosable(options, -1, 1));
    // With the text selected, the first letter replaces the old label. When typing has opened the
    // menu, that letter is already there and the next one would overwrite it.
    if (isSearchable && !props.isMulti && !byTyping) searchInput.current?.select();
    onOpenChange?.(true);
  };

  const close = () => {
    if (!isOpen) return;
    setOpen(false);
    // Takes the search back for the caller, who may still hold filtered options. A searchable
    // select with a chosen label leaves that out.
    if (typed && (!isSearchable || !chosenLabel)) onSearchChange?.("");
    // Undefined and not "", so that the chosen label is in the field when it opens again.
    setTyped(undefined);
    setFocusedIndex(-1);
    onOpenChange?.(false);
  };

  // Both elements are needed, since the menu may be drawn in a container outside the field.
  useSelectDismissal(isOpen, () => [field, menu.current], close);

  useEffect(() => {
    // Waits for the menu to be shown, because its input doesn't exist before.
    if (isMenuShown && isDropdownSearchable && !isSearchable) searchInput.current?.focus({ preventScroll: true });
  }, [isMenuShown, isDropdownSearchable, isSearchable]);

  useEffect(() => {
    menu.current?.querySelector(`[data-select-option-index="${focusedIndex}"]`)?.scrollIntoView({ block: "nearest" });
  }, [focusedIndex]);

  // Noted when the field is switched off and used when it is on again. The focus returns if it has
  // fallen to the body; another field that got it meanwhile keeps it.
  const hadFocus = useRef(false);
  useLayoutEffect(() => {
    // A save that switches the field off for a moment doesn't take the keyboard's place.
    if (disabled) hadFocus.current = document.activeElement === combobox.current;
    else if (hadFocus.current && document.activeElement === document.body)
      combobox.current?.focus({ preventScroll: true });
  }, [disabled]);

  // Enter, Tab, a press in the menu and a chip's button all end here. Among several it switches:
  // with Rock and Jazz chosen, Jazz leaves Rock, and Pop would be added at the end.
  const choose = (option: Option) => {
    isAimed.current = false;
    typeahead.current.text = "";
    // Such an option is an action and doesn't become the value. The menu closes first if the
    // option has a truthy value, and otherwise stays as it is.
    if (option.onPress) {
      if (option.value) close();
      return option.onPress();
    }
    if (props.isMulti) {
      // Compared by value, because the options may be new objects in each render. A shorter rest
      // means that the option was chosen.
      const rest = chosen.filter((one) => one.value !== option.value);
      props.onChange?.(rest.length < chosen.length ? rest : [...chosen, option]);
    } else {
      props.onChange?.(option);
    }
    if (!closeMenuOnSelect) {
      // The menu stays open with the text that led here; selecting it lets the next letter start
      // afresh.
      isAnswered.current = true;
      if (searchInput.current) return searchInput.current.select();
      // The button that took a chip away is gone, and would take the focus along.
      return combobox.current?.focus({ preventScroll: true });
    }
    close();
    combobox.current?.focus({ preventScroll: true });
  };

  const clear = () => {
    if (props.isMulti) props.onChange?.([]);
    else props.onChange?.(null);
    combobox.current?.focus({ preventScroll: true });
  };

  /** The first press into it would take the selection away. */
  const keepSelected = (event: MouseEvent<HTMLInputElement>) => {
    if (!isAnswered.current || !query) return;
    isAnswered.current = false;
    // Stops the browser from setting a caret, which would drop the selection. That also stops it
    // from focusing the input, so the next line does it.
    event.preventDefault();
    event.currentTarget.focus({ preventScroll: true });
    event.currentTarget.select();
  };

  // Called for each change of the text, in the field or in the menu's search.
  const search = (text: string) => {
    isAnswered.current = false;
    open({ byTyping: true });
    // Has to come after `open`, which resets it. With `keepsTyped` Tab doesn't swap a new name for
    // an option.
    isAimed.current = text !== "" && !keepsTyped;
    setTyped(text);
    // Gives up the old place, so the focus goes to the best match for the new text.
    setFocusedIndex(-1);
    onSearchChange?.(text);
    // Emptying the text takes a single choice away. `chosenOption` is undefined among several, so
    // chips stay.
    if (text === "" && isSearchable && isClearable && clearOnEmptySearch && chosenOption) clear();
  };

  const moveTo = (index: number) => {
    // In a list to tick in, the arrows look around until Enter or Space ticks.
    isAimed.current ||= !props.isMulti;
    setFocusedIndex(index);
  };

  /** Whether an option begins with what is typed. A blank that none has isn't part of a name, and chooses. */
  const jumpTo = (letter: string): boolean => {
    const now = Date.now();
    // Letters less than 500 ms apart make one beginning: "j" and "a" look for "ja". After a longer
    // pause the search starts over.
    const text = (now - typeahead.current.at < 500 ? typeahead.current.text : "") + plainLetters(letter);
    const isMatch = (option: Option) =>
      !option.disabled && !option.isGroupHeader && plainLetters(option.label).startsWith(text);
    // A single letter begins after the focused option and so goes on to the next match. A longer
    // text may stay: "p" finds "People on the list", "people" keeps it, and "people w" moves on to
    // "People who came".
    const from = text.length > 1 ? focusedIndex : focusedIndex + 1;
    const next = shown.findIndex((option, index) => index >= from && isMatch(option));
    // Nothing further down, so it looks again from the top.
    const found = next >= 0 ? next : shown.findIndex(isMatch);
    if (found < 0 && letter === " ") return false;
    // A letter without a match is remembered too, with no option focused, so that Backspace can
    // take it back.
    typeahead.current = { text, at: now };
    open();
    // Like the index below, set after `open`, which would otherwise put both back.
    isAimed.current = true;
    setFocusedIndex(found);
    return true;
  };

  // The order of the branches counts: a blank is tried as part of a name before it chooses, and
  // Backspace takes back a letter before it removes a chip or clears.
  const handleKey = (event: KeyboardEvent) => {
    const { key } = event;
    // In a text input, Home, End, blanks and letters belong to the text.
    const isTyping = event.target instanceof HTMLInputElement;
    // Keeps the key from the browser and from handlers further out, such as a form's or a
    // dialog's.
    const claim = () => {
      event.preventDefault();
      event.stopPropagation();
    };
    // The Enter that confirms a composed character isn't a choice.
    if (isComposingKey(event)) return;
    if (key === "Tab") {
      const option = shown[focusedIndex];
      // Whoever types faster than the server searches would leave without a choice, or with the one before.
      if (isMenuShown && isAimed.current && isLoading && !option) return claim();
      // Leaving the field may not start an action, and may not untick what is chosen already,
      // which `choose` would do among several.
      const isTaken =
        isMenuShown &&
        isAimed.current &&
        option &&
        !option.disabled &&
        !option.onPress &&
        !chosenValues.has(option.value);
      if (isTaken) choose(option);
      // From the menu's search the key moves on as if it had been pressed in the field.
      combobox.current?.focus({ preventScroll: true });
      // `isOpen` keeps this render's value after `choose` has closed the menu, so a second `close`
      // would report the closing twice.
      if (!isTaken || !closeMenuOnSelect) close();
      return;
    }
    if (key === "Escape") {
      // Nothing to close here, so the key is left to whatever is around.
      if (!isOpen) return;
      claim();
      close();
      return combobox.current?.focus({ preventScroll: true });
    }
    if (key === "ArrowDown" || key === "ArrowUp") {
      claim();
      if (!isOpen) return open();
      return moveTo(nextChoosable(shown, focusedIndex, key === "ArrowDown" ? 1 : -1));
    }
    if ((key === "Home" || key === "End") && isMenuShown && !isTyping) {
      claim();
      return moveTo(key === "Home" ? nextChoosable(shown, -1, 1) : nextChoosable(shown, shown.length, -1));
    }
    // Without a match for the blank, it goes on to the next branch and works like Enter.
    if (key === " " && !isTyping && isOpen && jumpTo(key)) return claim();
    if (key === "Enter" || (key === " " && !isTyping)) {
      // Also a second Enter after the choice sends no form, and a held one chooses nothing in the list that it opened.
      claim();
      if (event.repeat) return;
      if (!isMenuShown) return open();
      const option = shown[focusedIndex];
      if (option && !option.disabled) choose(option);
      return;
    }
    const { text, at } = typeahead.current;
    if (key === "Backspace" && isOpen && text && Date.now() - at < 1000) {
      // It takes back a mistyped letter, not the choice.
      typeahead.current = { text: text.slice(0, -1), at: Date.now() };
      return;
    }
    if (key === "Backspace" && query === "" && props.isMulti) {
      const last = chosen.at(-1);
      // Choosing a chosen option removes it. A held key stops here, so deleting a text doesn't run
      // on into the chips.
      if (last && !event.repeat) choose(last);
      return;
    }
    if ((key === "Backspace" || key === "Delete") && !isTyping && isClearable) return clear();
    // Shortcuts with Ctrl, Meta or Alt stay with the browser.
    if (!isTyping && key.length === 1 && !event.ctrlKey && !event.metaKey && !event.altKey) jumpTo(key);
  };

  const reportBlur = (event: FocusEvent) => {
    const next = event.relatedTarget;
    // Moving between the field, its buttons and the menu isn't leaving; the menu is asked
    // separately because it may lie elsewhere in the page.
    if (next instanceof Node && (field?.contains(next) || menu.current?.contains(next))) return;
    onBlur?.();
  };

  const aria = useFieldAria({ error, "aria-describedby": ariaDescribedBy });
  const comboboxProps = {
    id,
    role: "combobox",
    disabled,
    "aria-haspopup": "listbox",
    "aria-expanded": isMenuShown,
    "aria-controls": isMenuShown ? `${id}_listbox` : undefined,
    "aria-activedescendant": isMenuShown && focusedIndex >= 0 ? `${id}_option_${focusedIndex}` : undefined,
    "aria-label": ariaLabel,
    "aria-labelledby": ariaLabelledBy,
    // The chosen ones stand beside it. Whoever approves what the assistant filled in reads them here.
    "data-values": (props.isMulti && chosen.map((option) => option.label).join(", ")) || undefined,
    ...aria,
    onKeyDown: handleKey,
  } as const;

  // Undefined and "" differ here: untouched, the field shows the chosen label, while an emptied
  // one stays empty.
  const openText = inputValue ?? typed ?? (clearSearchOnOpen ? "" : chosenLabel);
  const closedText = chosenLabel || inputValue || "";
  const hint = placeholder ?? t("select.placeholder");
  const isEmpty = chosen.length === 0;

  return (
    <div
      role="presentation"
      style={style}
      data-walkthrough={props["data-walkthrough"]}
      data-field-name={name}
      // A select inside a clickable row or card is not a press on it.
      onClick={(event) => event.stopPropagation()}
      onMouseDown={(event) => event.stopPropagation()}
      onBlur={reportBlur}
      className={cn("tw:flex tw:min-w-0 tw:flex-col tw:gap-1.5", className)}
    >
      {label && (
        <FormControlLabel htmlFor={id} className={cn(labelClass, labelTitleClass)}>
          {label}
        </FormControlLabel>
      )}
      <div
        role="presentation"
        ref={setField}
        onClick={() => {
          // Also after a press beside the text, such as on the arrow.
          combobox.current?.focus({ preventScroll: true });
          // In a searchable field a further press is meant for the text, so it doesn't close the
          // menu.
          if (isOpen && !isSearchable) close();
          else open();
        }}
        onKeyDown={(event) => {
          // A name that is typed at a chip is meant for the field: its first blank would take the chip away.
          if (event.target === combobox.current || !/^\S$/u.test(event.key)) return;
          // The focus moves while the key is still going down, so the browser puts the letter into
          // the field. The combobox's own key handler doesn't see this event, hence the call
          // below.
          combobox.current?.focus({ preventScroll: true });
          handleKey(event);
        }}
        className={cn(
          fieldFrame({ size, variant, disabled, invalid: isInvalid(aria["aria-invalid"]) }),
          isSearchable ? "tw:cursor-text" : "tw:cursor-pointer",
          disabled && "tw:cursor-not-allowed",
          variant === "ghost"
            ? "tw:rounded-control tw:outline-accent tw:-outline-offset-2 tw:has-focus-visible:outline-2"
            : isOpen && !isInvalid(aria["aria-invalid"]) && "tw:border-accent tw:ring-3 tw:ring-accent/20",
          props.isMulti && !isEmpty && "tw:py-0.5 tw:pl-1.5",
        )}
      >
        {icon && <span className="tw:inline-flex tw:shrink-0 tw:text-ink-faint">{icon}</span>}
        <span className="tw:flex tw:min-w-0 tw:flex-1 tw:flex-wrap tw:items-center tw:gap-1">
          {props.isMulti &&
            chosen.map((option) => (
              <Chip
                key={option.value}
                size="sm"
                text={option.label}
                disabled={disabled}
                onRemove={() => choose(option)}
              />
            ))}
          {isSearchable ? (
            <input
              {...comboboxProps}
              ref={(element) => {
                globalInputReset(element);
                // One input plays both parts here. In the button variant below, `searchInput` is
                // left to the menu.
                combobox.current = element;
                searchInput.current = element;
              }}
              aria-autocomplete="list"
              autoComplete="off"
              value={isOpen ? openText : closedText}
              placeholder={isOpen && chosenLabel ? chosenLabel : isEmpty ? hint : undefined}
              onChange={(event) => search(event.target.value)}
              onMouseDown={keepSelected}
              className={cn(fieldText, "tw:min-w-12 tw:truncate")}
            />
          ) : (
            <button
              {...comboboxProps}
              type="button"
              ref={(element) => {
                combobox.current = element;
              }}
              onPointerEnter={spellOutIfCut}
              className={cn(
                "tw:min-h-5 tw:min-w-4 tw:flex-1 tw:cursor-[inherit] tw:truncate tw:text-left tw:wrap-normal tw:outline-none tw:max-sm:py-1 tw:max-sm:whitespace-normal",
                isEmpty && "tw:text-[var(--unset-choice,var(--tw-color-ink-faint))]",
              )}
            >
              {chosenOption ? (formatOptionLabel?.(chosenOption) ?? chosenLabel) : isEmpty && hint}
            </button>
          )}
        </span>
        {isClearable && !isEmpty && !disabled && (
          <button
            type="button"
            // Keys empty the field itself. Whoever types on after Tab would else press this by the first blank.
            tabIndex={-1}
            aria-label={t("select.clearSelection")}
            onClick={(event) => {
              // The press would otherwise reach the field around it and open the menu.
              event.stopPropagation();
              clear();
            }}
            className="tw:relative tw:inline-flex tw:shrink-0 tw:rounded-tag tw:text-ink-faint tw:pointer-coarse:before:absolute tw:pointer-coarse:before:-inset-3 tw:hover:text-ink"
          >
            <X aria-hidden size={16} />
          </button>
        )}
        <ChevronDown
          aria-hidden
          size={16}
          className={cn("tw:shrink-0 tw:text-ink-faint tw:transition-transform", isMenuShown && "tw:rotate-180")}
        />
      </div>
      {name && chosen.map((option) => <input key={option.value} type="hidden" name={name} value={option.value} />)}
      {isMenuShown && (
        <SelectDropdown
          id={id}
          field={field}
          ref={menu}
          options={shown}
          chosen={chosenValues}
          focusedIndex={focusedIndex}
          isMulti={Boolean(props.isMulti)}
          label={ariaLabel}
          notice={isLoading ? t("select.loading") : (noOptionsMessage ?? t("select.noOptionsFound"))}
          search={
            isDropdownSearchable && !isSearchable
              ? { text: query, onChange: search, onKeyDown: handleKey, onMouseDown: keepSelected, ref: searchInput }
              : undefined
          }
          container={menuBody}
          width={sizing.width}
          maxHeight={sizing.maxHeight}
          className={menuClassName}
          wrapLabels={wrapLabels}
          isCompact={size === "xs"}
          formatOptionLabel={formatOptionLabel}
          renderOption={renderOption}
          onHover={(index) => {
            // The pointer passing over an option doesn't aim at it, so Tab leaves it; Enter and a
            // press still choose it.
            isAimed.current = false;
            setFocusedIndex(index);
          }}
          onChoose={choose}
        />
      )}
    </div>
  );
}
