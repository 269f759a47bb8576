/*
 * Lets the user choose a saved recipient of a brand, with the id as the field's value. The search
 * reads the brand's list page by page or finds one record by its id, and each option carries its
 * whole record. A recipient added through the dialog takes the same path as a chosen one: its id
 * goes into the form and the record goes to onPick.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { SearchSelect, type SearchSelectProps } from "@/kernel/pickers/SearchSelect";
import { whenWanted } from "@/kernel/when-wanted";
import { Button } from "@/kit/actions/Button";
import { Field, splitField, type FieldProps } from "@/kit/form/Field";
import { useForm } from "@/kit/form/useForm";
import { Icon } from "@/kit/icons/Icon";
import type { SelectOption } from "@/kit/select/Select";
import { optionSourceOf } from "../requests/banking-lists";
import {
  beneficiariesQuery,
  beneficiaryCurrency,
  beneficiaryDisplayName,
  beneficiaryQuery,
  maskedAccount,
  type Beneficiary,
} from "./beneficiary";

/**
 * The dialog's code is imported on demand, so a form with this field doesn't load it up front. The
 * wrapper needs the component itself, hence the named export is taken out of the module.
 */
const AddRecipientDialog = whenWanted(async () => (await import("./AddRecipientDialog")).AddRecipientDialog);

/**
 * The record travels with the option, so drawing the row and calling onPick need no second lookup.
 */
const toOption = (recipient: Beneficiary) => ({
  value: recipient.id,
  label: beneficiaryDisplayName(recipient),
  recipient,
});
type Option = ReturnType<typeof toOption>;

// Two recipients may share a name.
const formatOptionLabel = ({ label, recipient }: SelectOption & { recipient?: Beneficiary }) => (
  <span className="tw:flex tw:min-w-0 tw:items-baseline tw:gap-2">
    <span className="tw:truncate">{label}</span>{" "}
    {recipient?.nickname && <span className="tw:truncate tw:text-sm tw:text-ink-soft">{recipient.nickname}</span>}{" "}
    <span className="tw:shrink-0 tw:text-sm tw:text-ink-soft">
      {recipient && `${beneficiaryCurrency(recipient)} ${maskedAccount(recipient)}`}
    </span>
  </span>
);

type Props = FieldProps<string> &
  Pick<SearchSelectProps<Option>, "placeholder" | "disabled" | "ariaLabel" | "noOptionsMessage"> & {
    brandId: string;
    /** For a recipient that is added on the spot. */
    newName?: string;
    /** Told of the whole record, for instance to take over its currency. */
    onPick?: (recipient: Beneficiary) => void;
  };

/** The id of one of the brand's saved recipients, or "". One who isn't saved yet is added on the spot. */
export function RecipientField(props: Props) {
  const { t } = useTranslation("banking", { keyPrefix: "recipientField" });
  const queryClient = useQueryClient();
  // Needed because the dialog is drawn outside Field, where the field's own `set` is out of reach.
  const form = useForm();
  const [isCreating, setCreating] = useState(false);
  // What is left in `select` goes to the search select after the default texts, so a caller's
  // placeholder replaces the default one.
  const [frame, { brandId, newName, onPick, ...select }] = splitField<string, Props>(props);
  const source = {
    ...optionSourceOf(beneficiariesQuery(brandId), toOption),
    // A value that is already set may not be among the options loaded so far, so it is looked up
    // by its id alone. A failed fetch rejects.
    find: async (id: string) => toOption(await queryClient.fetchQuery(beneficiaryQuery(brandId, id))),
  };
  return (
    <>
      <Field {...frame} label={frame.label ?? t("label")}>
        {({ id, value, set, leave }) => (
          <>
            <SearchSelect
              placeholder={t("placeholder")}
              noOptionsMessage={t("none")}
              {...select}
              {...{ id, source, formatOptionLabel }}
              isClearable={!frame.required}
              value={value ?? ""}
              onBlur={leave}
              onChange={(chosen, option) => {
                set(chosen);
                // Clearing the field brings no option, so onPick isn't called, and whatever a
                // parent took over from the last recipient stays.
                if (option) onPick?.(option.recipient);
              }}
            />
            {!value && !select.disabled && (
              <Button
                hug
                fitContent
                variant="transparent"
                size="xs"
                startIcon={<Icon name="plus" size={14} />}
                onClick={() => setCreating(true)}
              >
                {t("create")}
              </Button>
            )}
          </>
        )}
      </Field>
      {isCreating && (
        <AddRecipientDialog
          brandId={brandId}
          kept={{ name: newName || frame.name }}
          name={newName}
          onCreated={(recipient) => {
            // The id is set before onPick runs, as in onChange above, so what onPick changes in
            // the form comes last.
            form.set(frame.name, recipient.id);
            onPick?.(recipient);
          }}
          onClose={() => setCreating(false)}
        />
      )}
    </>
  );
}
