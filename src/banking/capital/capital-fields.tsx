// What both capital dialogs ask for.
import { useTranslation } from "react-i18next";
import { ReasonField } from "@/kernel/form/ReasonDialog";
import { TextField } from "@/kit/form/TextField";
import { Select } from "@/kit/select/Select";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { Button } from "@/kit/actions/Button";
import { BENEFICIARY_ID } from "./capital-records";
import type { CursorList } from "./cursor-pages";

/**
 * Surrounding spaces don't count, and the limit itself passes: with a least of 10, "Too short"
 * fails at 9 characters.
 */
export const isLongEnough = (text: string, least: number): boolean => text.trim().length >= least;
/**
 * This tests the trimmed text but doesn't give it back, so a caller that sends the id has to trim
 * it as well.
 */
export const isBeneficiaryId = (typed: string): boolean => BENEFICIARY_ID.test(typed.trim());

/**
 * The same `least` goes into the hint, the check and the message, so what is asked for and what is
 * enforced can't drift apart. The check gives false for a good reason and the message for a short
 * one.
 */
export function CapitalReasonField({ least, isFirst }: { least: number; isFirst?: boolean }) {
  const { t } = useTranslation("banking", { keyPrefix: "capitalRepayment" });
  return (
    <ReasonField
      isFirst={isFirst}
      hint={t("reasonHint", { least })}
      check={(reason) => !isLongEnough(reason, least) && t("reasonShort", { least })}
    />
  );
}

export function BeneficiaryIdField() {
  const { t } = useTranslation("banking", { keyPrefix: "capitalProviderAccounts" });
  return (
    <TextField
      name="beneficiaryId"
      label={t("beneficiaryId")}
      hint={t("beneficiaryIdHint")}
      autoComplete="off"
      required
      check={(typed) => !isBeneficiaryId(typed) && t("beneficiaryIdInvalid")}
    />
  );
}

export interface Named {
  id: number;
  displayName: string;
}

/**
 * The value needs only an id and a name, while `onChange` hands over the whole row.
 */
interface RecordSelectProps<Row> {
  id?: string;
  ariaLabel?: string;
  placeholder: string;
  list: CursorList<Row>;
  value: Named | null;
  onChange: (row: Row) => void;
  onSearch: (text: string) => void;
}

/** Chooses a provider or a destination from a list that the server searches. */
export function RecordSelect<Row extends Named>({
  list,
  value,
  onChange,
  onSearch,
  ...select
}: RecordSelectProps<Row>) {
  const { t } = useTranslation("banking");
  const toOption = ({ id, displayName }: Named) => ({ value: id, label: displayName });
  // The select gives back only an id, so the row is looked up in the loaded list. Clearing the
  // field, an id outside the list and choosing the same row again all leave the value as it is.
  function choose(id: unknown) {
    const row = list.data?.find((each) => each.id === id);
    if (row && row.id !== value?.id) onChange(row);
  }
  // The options come filtered from the server, so the select's own filter is off. The value is
  // turned into an option by itself and therefore stays shown when a search leaves it out of the
  // list. The spinner is for the first load; a later failure adds a retry below the options that
  // are there.
  return (
    <>
      <Select
        {...select}
        isDropdownSearchable
        filterOptions={false}
        options={list.data?.map(toOption) ?? []}
        value={value && toOption(value)}
        isLoading={list.isFetching && !list.data}
        onSearchChange={(text) => onSearch(text.trim())}
        onChange={(option) => choose(option?.value)}
      />
      {list.isError && (
        <p role="alert" className="tw:mt-2 tw:flex tw:items-center tw:gap-2 tw:text-sm">
          {t("capitalProviderAccounts.listFailed")}
          <Button variant="tertiary" size="xs" onClick={() => void list.refetch()}>
            {t("common.buttonRetry")}
          </Button>
        </p>
      )}
      {list.isTruncated && <p className="tw:text-sm tw:text-ink-soft">{t("capitalProviderAccounts.truncated")}</p>}
      <ShowMoreButton of={list} />
    </>
  );
}
