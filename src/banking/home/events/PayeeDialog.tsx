/*
 * Adds or edits one payee of an event in a form dialog. A payee, a suggestion or nothing at all is
 * turned into the same draft of typed text, and on submit the draft becomes a request body. An
 * edit is guarded by the payee's version; a suggestion, which has none, is compared with a fresh
 * read before the save. The currency and amount fields act on each other, so that an amount isn't
 * carried unnoticed into another currency.
 */
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { parse, readAnswer, record } from "@/kernel/api/record";
import { collisionWith, isTaken } from "@/kernel/form/form-values";
import { FormDialog } from "@/kernel/form/FormDialog";
import { KeptInMemory } from "@/kernel/form/KeptInMemory";
import { SelectField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Callout } from "@/kit/status/Callout";
import { EventOffNotice } from "@/workspace/EventOffNotice";
import { AmountWithCurrencyField } from "../../money/AmountField";
import { formatBankingMoney, toTypedAmount, toWireAmount } from "../../money/amounts";
import { isRequestIdReused } from "../../banking-errors";
import { bankingPath, fetchForSave } from "../../requests/banking-reads";
import { beneficiaryCurrency } from "../../recipients/beneficiary";
import { BANKING_CURRENCIES } from "../../currencies";
import { EventPayee, eventPayeesQuery, payeesPath, type PayeeSuggestion } from "../../event-payees";
import { RecipientField } from "../../recipients/RecipientField";
import { useBankingWrite } from "../../useBankingWrite";

/**
 * Also the order of the options in the form. Keep other in the list, as unknown roles fall back to
 * it.
 */
export const PAYEE_ROLES = ["performer", "supplier", "venue", "staff", "partner", "other"];

/**
 * Fills the gaps so the fields have text to hold: missing or null values become empty strings and
 * an unknown role becomes other. The currency argument counts only when the source has no money of
 * its own. The version stays undefined for anything but a payee.
 */
const draftOf = (from: Partial<EventPayee & PayeeSuggestion>, currency = "") => ({
  name: from.name ?? "",
  amount: toTypedAmount(from.money),
  currency: from.money?.currency ?? currency,
  beneficiaryId: from.beneficiaryId ?? "",
  role: PAYEE_ROLES.find((role) => role === from.role) ?? "other",
  note: from.note ?? "",
  version: from.version,
});
type Draft = ReturnType<typeof draftOf>;

const moneyOf = ({ amount, currency }: Draft) => ({ amount, currency });

interface Props {
  brandId: string;
  eventId: string;
  /** The event's own first. */
  currencies: string[];
  /** Recipients are only there with an active account. */
  hasRecipients: boolean;
  /**
   * Given for an edit. With a suggestion instead, the form starts prefilled but still creates a
   * payee; with neither it starts blank.
   */
  payee?: EventPayee;
  suggestion?: PayeeSuggestion;
  /**
   * Called after a creation, not after an edit.
   */
  onAdded: (payee: EventPayee) => void;
  onClose: () => void;
}

export function PayeeDialog({
  brandId,
  eventId,
  currencies,
  hasRecipients,
  payee,
  suggestion,
  onAdded,
  onClose,
}: Props) {
  const { t } = useTranslation("vault", { keyPrefix: "payees" });
  const path = bankingPath(brandId, payeesPath(eventId));
  // The amount the dialog was opened with, kept so that it can be put back when the currency
  // returns to its own.
  const owed = (payee ?? suggestion)?.money;
  const save = useBankingWrite({
    brandId,
    creates: payee ? undefined : "payee",
    // Covers the event and the whole draft, so a change to any field makes it a different save.
    identity: (draft: Draft) => [eventId, draft],
    // Emptied optional fields are sent as null, and names and notes are trimmed. An edit patches
    // the payee with the version it was opened with; a creation posts the attempt's request id
    // and, where there is one, the suggestion it came from.
    write({ name, amount, currency, beneficiaryId, role, note, version }: Draft, attempt) {
      const body = {
        name: name.trim(),
        amount: toWireAmount(amount, currency),
        currency,
        beneficiary_id: beneficiaryId || null,
        role,
        note: note.trim() || null,
      };
      return payee
        ? apiClient.patch(
            `${path}/${encodeURIComponent(payee.payeeId)}`,
            { ...body, expected_version: version },
            attempt,
          )
        : apiClient.post(
            path,
            { ...body, suggestion_id: suggestion?.suggestionId, request_id: attempt.requestId },
            attempt,
          );
    },
    // An existing payee ends the expression early, so only the answer to a creation is read and
    // handed on.
    onSuccess: (answer) => payee || onAdded(readAnswer(record({ item: EventPayee }), answer).item),
    success: (_, { name }) => t(payee ? "toast.saved" : "toast.added", { name: name.trim() }),
    failure: (failure) => (isRequestIdReused(failure) ? t("errors.duplicate") : undefined),
  });

  /** A suggestion has no version, and nobody lists an amount that a colleague has corrected since. */
  async function checkSuggested(draft: Draft, saved: Draft) {
    // If the suggestion is no longer listed, theirs keeps the saved money. If it was opened at 100
    // and is listed at 120 now, theirs holds 120 against the saved 100, and the draft decides
    // whether that is a collision. Only amount and currency are compared, so a changed name or
    // note doesn't stop the save.
    const { suggestions } = await fetchForSave(eventPayeesQuery(brandId, eventId));
    const suggested = suggestions.find(({ suggestionId }) => suggestionId === suggestion?.suggestionId);
    const theirs = { ...saved, ...(suggested && moneyOf(draftOf(suggested))) };
    if (isTaken(moneyOf(theirs), moneyOf(saved), moneyOf(draft))) throw collisionWith(theirs);
  }

  return (
    <FormDialog
      title={t(payee ? "dialog.editTitle" : "dialog.addTitle")}
      submitLabel={t(payee ? "dialog.save" : "dialog.add")}
      draftName={false}
      initialValues={draftOf(payee ?? suggestion ?? {}, currencies[0])}
      valuesOf={(copy) => draftOf(parse(EventPayee, copy))}
      conflictTexts={{
        message: t("dialog.conflict"),
        keepMine: t("dialog.saveMine"),
        loadTheirs: t("dialog.loadLatest"),
      }}
      onSubmit={async (draft, { saved }) => {
        // Has to come before the save: a collision throws here, and nothing is sent.
        if (suggestion) await checkSuggested(draft, saved);
        await save(draft);
      }}
      onClose={onClose}
    >
      {({ set, values }) => (
        <>
          <EventOffNotice eventId={eventId} />
          <KeptInMemory name={`payee:${payee?.payeeId ?? suggestion?.suggestionId}`} />
          {suggestion?.needsFinalAmount && <Callout iconName="info">{t("dialog.confirmFinalAmount")}</Callout>}
          <TextField
            name="name"
            label={t("dialog.name")}
            placeholder={t("dialog.namePlaceholder")}
            required={t("dialog.nameRequired")}
            isFirst
          />
          {hasRecipients && (
            <RecipientField
              name="beneficiaryId"
              brandId={brandId}
              newName={values.name}
              label={t("dialog.recipient")}
              hint={t("dialog.recipientHint")}
              placeholder={t("dialog.noRecipient")}
              onPick={(recipient) => {
                // A recipient without a currency leaves the current one in place, and then the
                // amount isn't touched either.
                const currency = beneficiaryCurrency(recipient) || values.currency;
                set("currency", currency);
                // £325 isn't €325.
                if (currency !== values.currency) set("amount", currency === owed?.currency ? toTypedAmount(owed) : "");
              }}
            />
          )}
          <AmountWithCurrencyField
            name="amount"
            label={t("dialog.amount")}
            required={t("dialog.amountInvalid")}
            unreadable={t("dialog.amountInvalid")}
            hint={
              owed &&
              owed.currency !== values.currency &&
              t("dialog.otherCurrency", { amount: formatBankingMoney(owed), currency: values.currency })
            }
            currencyField={{
              name: "currency",
              label: t("dialog.currency"),
              // Milder than picking a recipient, which clears any amount on a change of currency.
              // With 325 GBP owed, switching to EUR clears the field only if it still reads 325; a
              // typed 380 stays. Going back to GBP puts 325 in again, whatever was typed.
              onChange(currency) {
                if (currency === owed?.currency) set("amount", toTypedAmount(owed));
                else if (owed && values.amount === toTypedAmount(owed)) set("amount", "");
              },
              codes: [...new Set([...currencies, ...BANKING_CURRENCIES])],
            }}
          />
          <SelectField
            name="role"
            label={t("dialog.role")}
            options={PAYEE_ROLES.map((value) => ({ value, label: t(`role.${value}`) }))}
          />
          <TextAreaField name="note" label={t("dialog.note")} hint={t("dialog.noteHint")} maxLength={500} />
        </>
      )}
    </FormDialog>
  );
}
