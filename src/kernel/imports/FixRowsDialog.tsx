import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { FormControl } from "@/kit/form/FormControl";
import { Input } from "@/kit/inputs/Input";
import { Select } from "@/kit/select/Select";
import { judgeRow, type FileRow, type RecipientLayout } from "./recipient-file";

const AT_ONCE = 20;

interface FixRowsDialogProps<Recipient> {
  layout: RecipientLayout<Recipient>;
  rows: FileRow[];
  onChange: (rows: FileRow[]) => void;
  onImport: () => void;
  onClose: () => void;
}

/** The rows of a file that failed their checks, each cell open to correction. */
export function FixRowsDialog<Recipient>({ layout, rows, onChange, onImport, onClose }: FixRowsDialogProps<Recipient>) {
  const { t } = useTranslation();
  const [shownCount, setShownCount] = useState(AT_ONCE);
  const shown = rows.slice(0, shownCount).map((row) => ({ ...row, ...judgeRow(layout, row) }));
  const mended = shown.filter(({ isValid }) => isValid).length;
  const count = mended || rows.length;
  const write = (index: number, place: number, text: string) =>
    onChange(rows.map((row, at) => (at === index ? { ...row, cells: row.cells.with(place, text) } : row)));

  return (
    <BaseModal
      isOpen
      size="xl"
      title={t("csvImport.fix")}
      shouldCloseOnOverlayClick={false}
      shouldCloseOnEsc={false}
      onClose={onClose}
      actions={
        <>
          <Button variant="tertiary" onClick={onClose}>
            {t("cancel")}
          </Button>
          <Button disabled={!mended} onClick={onImport}>
            {t(count === 1 ? "csvImport.importRow" : "csvImport.importRows", { count })}
          </Button>
        </>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-3">
        {shown.map(({ line, cells, errors, isValid }, index) => (
          <fieldset
            key={line}
            className={cn(
              "tw:grid tw:min-w-0 tw:grid-cols-[repeat(auto-fit,minmax(10rem,1fr))] tw:items-start tw:gap-3 tw:rounded-card tw:border tw:p-3",
              isValid ? "csv-valid-row tw:border-positive-line" : "csv-invalid-row tw:border-line",
            )}
          >
            <legend className="tw:px-1 tw:text-sm tw:text-ink-soft">{t("csvImport.row", { line })}</legend>
            {layout.columns.map(({ name, label, shortLabel = label, options }, place) => {
              const id = `invalid[${index}].${name}`;
              const text = cells[place] ?? "";
              return (
                <FormControl key={name} label={shortLabel} htmlFor={id} error={errors[name]}>
                  {options ? (
                    <Select
                      id={id}
                      options={options.map((option) => ({ value: option, label: option }))}
                      value={text ? { value: text, label: text } : null}
                      onChange={(option) => write(index, place, option?.value ?? "")}
                    />
                  ) : (
                    <Input id={id} value={text} onChange={({ target }) => write(index, place, target.value)} />
                  )}
                </FormControl>
              );
            })}
          </fieldset>
        ))}
        {rows.length > shownCount && (
          <Button variant="tertiary" fitContent onClick={() => setShownCount(shownCount + AT_ONCE)}>
            {t("showMore")}
          </Button>
        )}
      </div>
    </BaseModal>
  );
}
