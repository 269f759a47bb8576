/*
 * Provides the cells of the budget sheet and the keyboard handling of its new rows. A text cell
 * holds a draft while the user types and falls back to the saved value once the draft is dropped,
 * whereas a choice cell reports each pick at once. Both put their name into `data-cell`, and
 * `focusCell` finds them by it.
 */
import { useEffect, useRef, useState, type ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { isAbortError } from "@/kernel/api/failures";
import { currencySymbol } from "@/kernel/format/currencies";
import { useLocale } from "@/kernel/format/useLocale";
import { memberOptions } from "@/kernel/pickers/told-apart";
import { notifyError } from "@/kernel/store/notices";
import { isComposingKey } from "@/kit/browser/composing";
import { Input } from "@/kit/inputs/Input";
import { Select } from "@/kit/select/Select";
import { CATEGORIES, cellName, type ItemField, type Position } from "./sheet";

interface TextCellProps {
  at: Position;
  label: string;
  value: string;
  /** Keeps letters out of an amount. */
  clean?: (text: string) => string;
  startIcon?: ReactNode;
  className?: string;
  /** Until this is done, and after a failure, the cell shows what was typed; not after a refusal by the user. */
  onSave: (text: string) => Promise<unknown>;
}

/** A text that is edited in its place. Enter and leaving save it, Escape takes it back. */
export function TextCell({ at, label, value, clean = String, onSave, ...look }: TextCellProps) {
  const { t } = useTranslation("events", { keyPrefix: "budget" });
  // Undefined means untouched, so the saved value shows through. An emptied cell is "", which is a
  // draft like any other.
  const [typed, setTyped] = useState<string>();

  // Returns false only when the draft is empty or blank, and drops such a draft. That lets Enter
  // complain, while merely leaving the cell quietly brings the old text back.
  function save(): boolean {
    const text = typed?.trim();
    if (text === undefined) return true;
    if (text && text !== value) {
      // Clears the draft only if it is still the one that was sent; what the user typed during the
      // request is kept.
      const forget = () => setTyped((now) => (now === typed ? undefined : now));
      // An abort counts as the user's refusal and restores the saved text. Any other failure keeps
      // the draft for another try.
      onSave(text).then(forget, (failure: unknown) => isAbortError(failure) && forget());
    } else setTyped(undefined);
    return !!text;
  }

  return (
    <Input
      {...look}
      size="sm"
      variant="ghost"
      autoComplete="off"
      aria-label={label}
      placeholder={label}
      data-cell={cellName(at)}
      value={typed ?? value}
      onChange={({ target }) => setTyped(clean(target.value))}
      onBlur={save}
      onKeyDown={(event) => {
        // While an input method is composing, Enter and Escape belong to it and not to the cell.
        if (isComposingKey(event)) return;
        if (event.key === "Escape") setTyped(undefined);
        if (event.key === "Enter" && !save()) notifyError(t("errorFieldRequired"), 5);
      }}
    />
  );
}

/**
 * Drops letters of any script but keeps digits, signs and separators: "12x.5" becomes "12.5".
 */
export const withoutLetters = (text: string) => text.replaceAll(/\p{L}/gu, "");

export function AmountSign({ currency }: { currency: string }) {
  return <span aria-hidden>{currencySymbol(currency, useLocale())}</span>;
}

interface Member {
  customerId: string;
  name: string;
  email: string;
}

interface ChoiceCellProps {
  at: Position;
  value: string;
  team: readonly Member[];
  onChoose: (value: string) => void;
}

const WORDS: Partial<Record<ItemField, string>> = {
  type: "placeholderSelectExpenseRevenue",
  category: "placeholderSelectType",
  responsibleUsers: "placeholderSelectMember",
};

/** One of a few values: the line's type, its category or who looks after it. */
export function ChoiceCell({ at, value, team, onChoose }: ChoiceCellProps) {
  const { t } = useTranslation("events", { keyPrefix: "budget" });
  const field = at.field as ItemField;
  const label = t(WORDS[field]!);
  // Functions, so that only the list for this field is built. The cast merely satisfies the
  // compiler, as all three return the same kind of options.
  const offered = {
    type: () => ["expense", "revenue"].map((type) => ({ value: type, label: t(`optionType_${type}`) })),
    category: () => CATEGORIES.map((category) => ({ value: category, label: t(`optionCategory_${category}`) })),
    responsibleUsers: () => memberOptions(team),
  }[field as "type"]();
  // Somebody who has left the team, or an older category.
  const options =
    !value || offered.some((option) => option.value === value) ? offered : [...offered, { value, label: value }];
  // The name sits on a wrapper, so `focusCell` has to look inside it for the control.
  return (
    <div data-cell={cellName(at)}>
      <Select
        size="sm"
        variant="ghost"
        ariaLabel={label}
        placeholder={label}
        isClearable={field === "responsibleUsers"}
        options={options}
        value={options.find((option) => option.value === value) ?? null}
        onChange={(option) => onChoose(option?.value ?? "")}
      />
    </div>
  );
}

export const focusCell = (sheet: ParentNode | null, at: Position) => {
  // Does nothing when there is no sheet or no such cell. The name is escaped because it ends up
  // inside a selector.
  const cell = sheet?.querySelector<HTMLElement>(`[data-cell="${CSS.escape(cellName(at))}"]`);
  // A choice cell is a wrapper around its combobox; a text cell is itself the input and has
  // nothing inside, so it takes the focus directly.
  (cell?.querySelector<HTMLElement>("[role=combobox], input, button") ?? cell)?.focus();
};

/** For a row that is being added: Enter saves it and Escape gives it up, also while none of its fields has the focus. */
export function useRowKeys(save: () => void, cancel: () => void) {
  const row = useRef<HTMLDivElement>(null);
  // The listener is attached once, on mounting. Through this ref, refreshed after each render, it
  // calls the latest `save`; otherwise it would go on saving the values of the first render.
  const keys = useRef({ save, cancel });
  useEffect(() => void (keys.current = { save, cancel }));
  useEffect(() => {
    function listen(event: KeyboardEvent): void {
      const target = event.target as Element;
      // With nothing focused, key events come from the body. Keys typed in other fields of the
      // page are left alone.
      const isFree = target === document.body || !!row.current?.contains(target);
      // Buttons and comboboxes use Enter and Escape themselves, for instance to pick an option,
      // which must not save the row too.
      if (event.defaultPrevented || isComposingKey(event) || !isFree || target.closest("button, [role=combobox]"))
        return;
      if (event.key === "Enter") keys.current.save();
      if (event.key === "Escape") keys.current.cancel();
    }
    document.addEventListener("keydown", listen);
    return () => document.removeEventListener("keydown", listen);
  }, []);
  return row;
}
