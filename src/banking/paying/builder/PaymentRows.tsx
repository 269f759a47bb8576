/*
 * Edits the payments of the draft that the surrounding form holds. A row is either open, with
 * fields that write to the form by a path such as `rows.0.amount`, or folded into one line with a
 * button to open it. Adding, removing and importing replace the whole `rows` array. The local
 * state is just which row is being edited and whether the import is open; the edited row is known
 * by its key, since its index changes when a row above is removed.
 */
import { memo, useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { Button } from "@/kit/actions/Button";
import { FieldRow } from "@/kit/form/Field";
import { SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Icon } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { NotedCell } from "@/kit/table/NotedCell";
import { AmountWithCurrencyField } from "../../money/AmountField";
import { formatBankingMoney, toTypedAmount } from "../../money/amounts";
import { beneficiaryCurrency, recipientOf, usePaidRecipient } from "../../recipients/beneficiary";
import { RecipientField } from "../../recipients/RecipientField";
import { useWalletBalance } from "../../money/wallet";
import { purposeLabel, purposeOptions, recipientLabel } from "../payment-rules";
import { isComplete, isUntouched, MAX_PAYMENTS, moneyOf, newRow, NOTE_LIMIT } from "./batch-draft";
import type { BatchDraft, BatchRow } from "./batch-draft";
import { ImportDialog } from "./ImportDialog";

/** In a longer list, a finished payment is one line until it is edited. That also keeps typing quick. */
const MOST_UNFOLDED = 3;

export function PaymentRows({ brandId }: { brandId: string }) {
  const { t } = useTranslation("vaultPayments");
  const form = useForm<BatchDraft>();
  const { rows } = form.values;
  const [editedKey, setEditedKey] = useState<string>();
  const [isImporting, setImporting] = useState(false);
  // Blank rows don't count for the import and aren't handed to it, so they are gone once it has
  // added its rows. With 99 payments and one blank row, adding is stopped but importing isn't.
  const filled = rows.filter((row) => !isUntouched(row));
  const isFull = rows.length >= MAX_PAYMENTS;

  // The new row starts with the last one's purpose, which isUntouched doesn't look at, so it still
  // counts as blank. Setting the key opens the row and gives it the focus when it mounts.
  function addRow() {
    const row = newRow({ purpose: rows.at(-1)?.purpose ?? "" });
    form.set("rows", [...rows, row]);
    setEditedKey(row.key);
  }

  // A row folds when there are more than three, it is complete and it isn't the one being edited,
  // so a row with a problem stays open. Of four complete rows with one being edited, three are
  // folded.
  return (
    <Card
      title={t("builder.rowsTitle")}
      subtitle={t("builder.rowCount", { count: rows.length, max: MAX_PAYMENTS })}
      data-walkthrough="vault-batch-builder-rows"
      rightAction={
        <Button
          variant="tertiary"
          data-walkthrough="vault-batch-builder-import"
          disabled={filled.length >= MAX_PAYMENTS}
          onClick={() => setImporting(true)}
        >
          {t("import.open")}
        </Button>
      }
    >
      <div className="tw:divide-y tw:divide-line">
        {rows.map((row, index) =>
          rows.length <= MOST_UNFOLDED || row.key === editedKey || !isComplete(row) ? (
            <OpenRow
              key={row.key}
              {...{ brandId, row, index }}
              takesFocus={row.key === editedKey}
              onEdit={setEditedKey}
            />
          ) : (
            <FoldedRow key={row.key} row={row} index={index} onEdit={setEditedKey} />
          ),
        )}
      </div>
      <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3 tw:border-t tw:border-line tw:pt-4">
        <Button variant="tertiary" startIcon={<Icon name="plus" />} disabled={isFull} onClick={addRow}>
          {t("builder.addRow")}
        </Button>
        {isFull && (
          <span className="tw:text-sm tw:text-ink-soft">{t("builder.rowLimitReached", { max: MAX_PAYMENTS })}</span>
        )}
      </div>
      {isImporting && (
        <ImportDialog
          brandId={brandId}
          batch={filled}
          onAdd={(batch) => form.set("rows", batch)}
          onClose={() => setImporting(false)}
        />
      )}
    </Card>
  );
}

interface RowProps {
  row: BatchRow;
  index: number;
  onEdit: (key: string) => void;
}

/**
 * `memo` spares a folded row the render while another is typed in. That needs `row` to keep its
 * identity and onEdit to be stable, as React's state setter is; an inline function would undo it.
 */
const FoldedRow = memo(function FoldedRow({ row, index, onEdit }: RowProps) {
  const { t } = useTranslation("vaultPayments", { keyPrefix: "builder" });
  const number = index + 1;
  const { name } = usePaidRecipient(useOpenBrand().id, row);
  return (
    <div className="tw:flex tw:items-center tw:gap-3 tw:py-2">
      <span className="tw:w-7 tw:shrink-0 tw:text-sm tw:text-ink-soft tw:tabular-nums">{number}</span>
      <div className="tw:min-w-0 tw:grow">
        <NotedCell notes={[purposeLabel(row.purpose), row.reference]}>{recipientLabel(name)}</NotedCell>
      </div>
      <span className="tw:tabular-nums">{formatBankingMoney(moneyOf(row))}</span>
      <Button variant="tertiary" size="xs" aria-label={t("editRowLabel", { number })} onClick={() => onEdit(row.key)}>
        {t("editRow")}
      </Button>
    </div>
  );
});

function OpenRow({ brandId, row, index, takesFocus, onEdit }: RowProps & { brandId: string; takesFocus: boolean }) {
  const { t } = useTranslation("vaultPayments", { keyPrefix: "builder" });
  const form = useForm<BatchDraft>();
  const balances = useWalletBalance(brandId).balanceData?.balance ?? [];
  // Focuses the row if it mounts as the edited one, and not again. A new ref function at each
  // render would pull the focus out of the field being typed in. The outer arrow is needed because
  // useState calls a function it is given.
  const [takeFocus] = useState(() => (element: HTMLElement | null) => void (takesFocus && element?.focus()));
  const [at, number] = [`rows.${index}`, index + 1];
  const { currency, recipient } = row;
  // The row's own payFromCurrency is included even without a balance, or the select would have no
  // option for it. Balances in GBP and EUR, a payment in EUR and SEK to pay from give GBP and SEK.
  const others = new Set(
    [...balances.map((balance) => balance.currency), row.payFromCurrency].filter((code) => code && code !== currency),
  );
  const payFromOptions = [
    { value: "", label: currency ? t("payFromSame", { currency }) : t("payFromSameNoCurrency") },
    ...[...others].map((code) => ({ value: code, label: t("payFromSame", { currency: code }) })),
  ];
  // Paying from the payment's own currency is stored as an empty string. When a payment in EUR
  // from GBP becomes one in GBP, the field is emptied, because GBP is no longer among the other
  // currencies.
  const dropOwnPayFrom = (code: string) => code === row.payFromCurrency && form.set(`${at}.payFromCurrency`, "");

  // Input, a key or a click in here marks the row as edited, so it doesn't fold under the user the
  // moment it is complete. The capture handlers run even where a control inside stops the event. A
  // sole row has no remove button, so the list can't be emptied from here.
  return (
    <fieldset
      ref={takeFocus}
      tabIndex={-1}
      aria-label={t("rowHeading", { number })}
      className="tw:flex tw:min-w-0 tw:flex-col tw:gap-4 tw:py-4 tw:outline-none tw:first:pt-0"
      // Not on focus: folding the row above would move what is being pressed.
      onInput={() => onEdit(row.key)}
      onKeyDownCapture={() => onEdit(row.key)}
      onClickCapture={() => onEdit(row.key)}
    >
      <div className="tw:flex tw:items-center tw:justify-between">
        <span className="tw:font-semibold">{t("rowHeading", { number })}</span>
        {form.values.rows.length > 1 && (
          <Button
            variant="tertiary"
            size="xs"
            aria-label={t("removeRowLabel", { number })}
            onClick={() => form.set("rows", form.values.rows.toSpliced(index, 1))}
          >
            {t("removeRow")}
          </Button>
        )}
      </div>
      <FieldRow>
        <RecipientField
          name={`${at}.beneficiaryId`}
          brandId={brandId}
          required
          label={t("field.recipient")}
          placeholder={t("placeholder.recipient")}
          noOptionsMessage={t("noRecipients")}
          hint={recipient.bankHint && t("bankHint", { hint: recipient.bankHint })}
          onPick={(picked) => {
            // A recipient without a currency leaves the payment's as it is.
            const own = beneficiaryCurrency(picked) || currency;
            form.set(`${at}.recipient`, recipientOf(picked));
            form.set(`${at}.currency`, own);
            dropOwnPayFrom(own);
            // £325 isn't €325.
            const owed = row.owed?.money;
            // The amount stays if the currency does, or if there was none yet. From EUR to GBP, a
            // typed 325 is cleared, unless the row's payee is owed a sum in GBP, which is then
            // filled in.
            if (currency && own !== currency)
              form.set(`${at}.amount`, owed?.currency === own ? toTypedAmount(owed) : "");
          }}
        />
        <SelectField
          name={`${at}.purpose`}
          required
          label={t("field.purpose")}
          placeholder={t("placeholder.purpose")}
          options={purposeOptions()}
        />
      </FieldRow>
      <AmountWithCurrencyField
        name={`${at}.amount`}
        required
        currencyField={{ name: `${at}.currency`, placeholder: t("placeholder.currency"), onChange: dropOwnPayFrom }}
      />
      <FieldRow>
        <TextField
          name={`${at}.reference`}
          label={t("field.reference")}
          placeholder={t("placeholder.reference")}
          hint={t("referenceHint")}
        />
        <SelectField
          name={`${at}.payFromCurrency`}
          label={t("field.payFrom")}
          hint={t(row.payFromCurrency ? "payFromConvertHint" : "payFromHint")}
          options={payFromOptions}
        />
      </FieldRow>
      <TextField
        name={`${at}.description`}
        label={t("field.description")}
        placeholder={t("placeholder.description")}
        maxLength={NOTE_LIMIT}
      />
    </fieldset>
  );
}
