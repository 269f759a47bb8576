import { Plus, Trash2 } from "lucide-react";
import { useState, type ReactNode } from "react";
import { flushSync } from "react-dom";
import { useTranslation } from "react-i18next";
import { Button } from "../actions/Button";
import { Field, type FieldProps } from "./Field";

interface RowsFieldProps<Row> extends FieldProps<Row[]> {
  /** What the add button adds. A function gives each new row a key of its own. */
  newRow: Row | (() => Row);
  addLabel: string;
  /** Names a row's remove button, where the row has a better name than its number. */
  removeLabel?: (row: Row, index: number) => string;
  min?: number;
  max?: number;
  /** For what else in the form names a row by its place. */
  onRemove?: (index: number) => void;
  /** The fields of one row. `at` is the row's own name, "rows.2", and its fields are `${at}.price`. */
  children: (at: string, row: Row, index: number) => ReactNode;
}

/** A list of rows that the user adds to and removes from. */
export function RowsField<Row>({
  newRow,
  addLabel,
  removeLabel,
  min = 0,
  max = Infinity,
  onRemove,
  children,
  ...frame
}: RowsFieldProps<Row>) {
  const { t } = useTranslation();
  // Rows have no ids: after a removal they start afresh, so that none inherits what its neighbour's inputs held.
  const [removals, setRemovals] = useState(0);
  return (
    <Field {...frame}>
      {({ value, set }) => {
        const rows = value ?? [];
        return (
          <div className="tw:flex tw:flex-col tw:gap-3">
            {rows.map((row, index) => (
              <div
                key={`${removals}-${index}`}
                className="tw:flex tw:items-start tw:gap-2 tw:border-line tw:max-sm:not-first:has-[>div>:nth-child(2)]:border-t tw:max-sm:not-first:has-[>div>:nth-child(2)]:pt-3"
              >
                <div className="tw:grid tw:min-w-0 tw:grow tw:items-start tw:gap-3 tw:sm:auto-cols-fr tw:sm:grid-flow-col">
                  {children(`${frame.name}.${index}`, row, index)}
                </div>
                <Button
                  variant="transparent"
                  size="icon"
                  aria-label={removeLabel?.(row, index) ?? t("form.removeRow", { number: index + 1 })}
                  disabled={rows.length <= min}
                  className="tw:shrink-0 tw:[:has(label)+&]:mt-6"
                  startIcon={<Trash2 size={16} />}
                  onClick={({ currentTarget }) => {
                    currentTarget.parentElement?.parentElement?.querySelector<HTMLElement>(":scope > button")?.focus();
                    set(rows.toSpliced(index, 1));
                    onRemove?.(index);
                    setRemovals(removals + 1);
                  }}
                />
              </div>
            ))}
            <Button
              variant="tertiary"
              fitContent
              disabled={rows.length >= max}
              startIcon={addLabel.startsWith("+") ? undefined : <Plus size={16} />}
              onClick={({ currentTarget: button }) => {
                flushSync(() => set([...rows, newRow instanceof Function ? newRow() : newRow]));
                button.previousElementSibling?.querySelector<HTMLElement>("input, textarea, [role=combobox]")?.focus();
              }}
            >
              {addLabel}
            </Button>
          </div>
        );
      }}
    </Field>
  );
}
