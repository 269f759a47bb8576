/*
 * Turns the brand's saved recipients into a searchable select whose form value is the recipient's
 * id. Options carry the whole record, which serves both the second part of the label and `onPick`.
 * The list comes from one query, while a single id is resolved by another through the shared query
 * client.
 */
import { useQueryClient } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { SearchSelect, type SearchSelectProps } from "@/kernel/pickers/SearchSelect";
import { Field, splitField, type FieldProps } from "@/kit/form/Field";
import type { SelectOption } from "@/kit/select/Select";
import { optionSourceOf } from "./banking-lists";
import {
  beneficiariesQuery,
  beneficiaryCurrency,
  beneficiaryDisplayName,
  beneficiaryQuery,
  maskedAccount,
  type Beneficiary,
} from "./beneficiary";

/**
 * The record travels with the option, so picking one needs no further read to know its currency or
 * account.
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
    <span className="tw:shrink-0 tw:text-sm tw:text-ink-soft">
      {recipient && `${beneficiaryCurrency(recipient)} ${maskedAccount(recipient)}`}
    </span>
  </span>
);

type Props = FieldProps<string> &
  Pick<SearchSelectProps<Option>, "placeholder" | "disabled" | "ariaLabel" | "noOptionsMessage"> & {
    brandId: string;
    /** Told of the whole record, for instance to take over its currency. */
    onPick?: (recipient: Beneficiary) => void;
  };

/** The id of one of the brand's saved recipients, or "". */
export function RecipientField(props: Props) {
  const { t } = useTranslation("banking", { keyPrefix: "recipientField" });
  const queryClient = useQueryClient();
  // `brandId` and `onPick` are taken out here because the rest is spread onto SearchSelect.
  const [frame, { brandId, onPick, ...select }] = splitField<string, Props>(props);
  const source = {
    ...optionSourceOf(beneficiariesQuery(brandId), toOption),
    // Resolves an id to an option without needing the list. Going through `fetchQuery` lets a
    // fresh cached record answer, and a failed read rejects.
    find: async (id: string) => toOption((await queryClient.fetchQuery(beneficiaryQuery(brandId, id))).item),
  };
  // The caller's props are spread after the default placeholder and empty text, so they can
  // replace these, but before `id`, `source` and the label format, which they can't.
  return (
    <Field {...frame} label={frame.label ?? t("label")}>
      {({ id, value, set, leave }) => (
        <SearchSelect
          placeholder={t("placeholder")}
          noOptionsMessage={t("none")}
          {...select}
          {...{ id, source, formatOptionLabel }}
          isClearable={!frame.required}
          value={value ?? ""}
          onBlur={leave}
          onChange={(chosen, option) => {
            // The field is set before `onPick` runs, so a handler that changes other fields acts
            // after the id is in place. A change without an option, as when the field is cleared,
            // doesn't call it.
            set(chosen);
            if (option) onPick?.(option.recipient);
          }}
        />
      )}
    </Field>
  );
}
