/*
 * Edits a list of quantity and item pairs as part of a form. RowsField hands each row its path,
 * from which both inputs build their field names, so that what is typed lands in that row. The
 * quantity keeps the raw text apart from the number in the form, so the two can differ while
 * somebody types.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useLocale } from "@/kernel/format/useLocale";
import { Field } from "@/kit/form/Field";
import { RowsField } from "@/kit/form/RowsField";
import { TextField } from "@/kit/form/TextField";
import { Input } from "@/kit/inputs/Input";
import { readFigure } from "@/kit/values/typed-figure";

interface RequirementItemListProps {
  name: string;
  label: string;
  addLabel: string;
  itemPlaceholder?: string;
}

/** How many of what: a rider, line by line. */
export function RequirementItemList({ name, label, addLabel, itemPlaceholder }: RequirementItemListProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "artists.requirements" });
  return (
    <RowsField
      name={name}
      label={label}
      newRow={{ quantity: 1, item: "" }}
      addLabel={addLabel}
      removeLabel={() => t("removeItem")}
    >
      {(at) => (
        <div className="tw:flex tw:min-w-0 tw:gap-2">
          <QuantityField name={`${at}.quantity`} label={t("quantity")} />
          <TextField
            name={`${at}.item`}
            className="tw:min-w-0 tw:grow"
            aria-label={t("item")}
            placeholder={itemPlaceholder ?? t("itemDescription")}
          />
        </div>
      )}
    </RowsField>
  );
}

/** Holds 1 for whatever is no quantity, and shows what is typed until it is left. */
function QuantityField({ name, label }: { name: string; label: string }) {
  const locale = useLocale();
  // Undefined means that nobody is typing, and the form's number is shown. An empty string still
  // counts as typed, since ?? passes over null and undefined alone; without this a cleared box
  // would not stay empty.
  const [typed, setTyped] = useState<string>();
  return (
    <Field<number> name={name} className="tw:w-20 tw:shrink-0">
      {({ id, value, set }) => (
        <Input
          id={id}
          inputMode="numeric"
          autoComplete="off"
          aria-label={label}
          value={typed ?? value}
          onChange={({ target }) => {
            setTyped(target.value);
            // A reading of 2.7 is floored to 2, and one of 0 or -3 is lifted to 1.
            set(Math.max(Math.floor(Number(readFigure(target.value, locale, 2))), 1));
          }}
          onBlur={() => setTyped(undefined)}
        />
      )}
    </Field>
  );
}
