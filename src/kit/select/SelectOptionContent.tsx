/*
 * Draws the inside of an option's row: the label and the mark of a chosen option. The menu
 * provides a context for each row, and the content reads option, state and label from there, so a
 * custom row can reuse it without handing anything on. A multiple select shows a tick box before
 * the label, a single one a check at the end.
 */
import { Check } from "lucide-react";
import { createContext, useContext, type ReactNode } from "react";
import { cn } from "../cn";
import { spellOutIfCut } from "../display/spell-out-if-cut";
import { TickMark } from "../icons/TickMark";
import type { SelectOption } from "./select-options";

export interface SelectOptionState {
  isSelected: boolean;
  isDisabled: boolean;
  isMulti: boolean;
  isFocused: boolean;
}

interface OptionContext {
  option: SelectOption;
  state: SelectOptionState;
  /** The option as the select's own formatter shows it. */
  label: ReactNode;
  wrapLabels: boolean;
}

export const SelectOptionContext = createContext<OptionContext | null>(null);

/** What an option's row shows by itself; a select's own `renderOption` may use it around its content. */
export function SelectOptionContent({ children }: { children?: ReactNode }) {
  const row = useContext(SelectOptionContext);
  // Outside a row there is no state to mark, so the children are shown as they are.
  if (!row) return children;
  const { option, state, label, wrapLabels } = row;
  // Children replace just the label, and the marks stay around them. The empty choice gets no tick
  // box.
  return (
    <>
      {state.isMulti && option.value !== "" && <TickMark isTicked={state.isSelected} />}
      {children ?? (
        <span
          onPointerEnter={spellOutIfCut}
          className={cn(
            "tw:min-w-0 tw:flex-1",
            wrapLabels ? "tw:wrap-anywhere" : "tw:truncate tw:wrap-normal tw:max-sm:whitespace-normal",
          )}
        >
          {label}
        </span>
      )}
      {!state.isMulti && state.isSelected && (
        <Check aria-hidden size={16} className="tw:ml-auto tw:shrink-0 tw:text-accent" />
      )}
    </>
  );
}
