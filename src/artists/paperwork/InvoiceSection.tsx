/*
 * Turns the terms read from an invoice into a form that the user can correct, and submits the
 * result as a payment due. `draftOf` fills the form from the paper, taking the booking's currency
 * where none was read. The booking also decides which parts can be chosen, so the form waits until
 * the bookings are loaded. Once the paper is applied, a short confirmation takes the form's place.
 */
import { Form, SubmitButton } from "@/kernel/form/Form";
import { MoneyField } from "@/kernel/form/MoneyField";
import { minorToDecimal } from "@/kernel/format/minor-units";
import { readRecord, readText, toFiniteNumber } from "@/kernel/api/loose-values";
import { FieldRow } from "@/kit/form/Field";
import { DateField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Part } from "@/kit/layout/Part";
import { Callout } from "@/kit/status/Callout";
import { useCollection } from "@/workspace/useCollection";
import { artists } from "../artists";
import type { PaperworkPaper } from "./papers";
import { usePaperworkActions, type InvoiceDraft } from "./usePaperworkActions";
import { usePaperworkLabels } from "./usePaperworkLabels";

/**
 * Built once, when the module loads, from the currencies that the runtime knows. The codes are in
 * capitals, which is why the currency field's check trims and capitalises what was typed before
 * looking it up.
 */
const CURRENCIES = new Set(Intl.supportedValuesOf("currency"));

/** What Orin has read, for the user to check. */
function draftOf(
  { invoiceTerms: terms, senderName }: PaperworkPaper,
  parts: readonly string[],
  bookingCurrency: string,
): InvoiceDraft {
  // Takes the first of the three that has a value, so a deposit wins over a balance when both were
  // read. The amount, the currency and the due date are then all looked up by this one part.
  const part = ["deposit", "balance", "fee"].find((each) => terms[each]) ?? "";
  const { amount_cents, currency: read } = readRecord(terms[part]);
  // Null means that no usable amount was read and leaves the field empty. The later test is
  // against null and not for falsiness, so an amount of 0 is still filled in, and the field's own
  // check then refuses it.
  const cents = toFiniteNumber(amount_cents);
  const currency = readText(read) ?? bookingCurrency;
  // A part that the booking does not offer is dropped, but what was read with it stays. If a fee
  // was read and the booking is split into deposit and balance, the amount is filled in and the
  // user has to choose the part.
  return {
    part: parts.includes(part) ? part : "",
    amount: cents === null ? null : Number(minorToDecimal(cents, currency)),
    currency,
    dueDate: readText(terms[`${part}_due_date`]) ?? "",
    number: "",
    issuer: senderName,
  };
}

interface InvoiceSectionProps {
  eventId: string;
  paper: PaperworkPaper;
  canEdit: boolean;
}

/** Puts an agent's invoice into the payments due. */
export function InvoiceSection({ eventId, paper, canEdit }: InvoiceSectionProps) {
  const { t } = usePaperworkLabels();
  const { addInvoice } = usePaperworkActions(eventId);
  const bookings = useCollection(artists);
  const booking = bookings.rows.find(({ id }) => id === paper.booking?.talentBookingId);
  const { id: paperId, version, status } = paper;
  // Comes before the `canEdit` check, so people who can only read see the confirmation too.
  if (status === "applied") return <Callout iconName="tick-circle">{t("paperwork.invoice.addedToast")}</Callout>;
  // The form takes its initial values from the booking, so it must not be drawn before the
  // bookings have arrived.
  if (!canEdit || !bookings.data) return null;

  // The sum is worked out before the comparison: 500 and 0 give true, 0 and 0 give false. Without
  // a booking it is false as well, and the whole fee can then be chosen as a part.
  const hasParts = !!booking && booking.depositAmount + booking.balanceAmount > 0;
  const parts = ["deposit", "balance", ...(hasParts ? [] : ["fee"]), "per_diem", "backline", "other"];
  return (
    <Part title={t("paperwork.invoice.title")}>
      <Form<InvoiceDraft>
        draftPlace={`paper-invoice/${paperId}`}
        initialValues={draftOf(paper, parts, booking?.performanceFeeCurrency ?? "")}
        onSubmit={(invoice) => addInvoice({ paperId, version, invoice })}
      >
        {({ values }) => (
          <>
            <SelectField
              name="part"
              label={t("paperwork.invoice.part")}
              required={t("paperwork.errors.choose_part")}
              options={parts.map((value) => ({ value, label: t(`payments.what.${value}`) }))}
            />
            <FieldRow>
              <MoneyField
                name="amount"
                // It stays what it is when the currency is corrected.
                inMajorUnits
                label={t("paperwork.invoice.amount")}
                currency={values.currency.trim().toUpperCase()}
                required
                check={(amount) => amount <= 0 && t("paperwork.errors.invalid_amount")}
              />
              <TextField
                name="currency"
                label={t("paperwork.invoice.currency")}
                hint={t("paperwork.invoice.currencyHint")}
                maxLength={3}
                required={t("paperwork.errors.choose_currency")}
                check={(code) => !CURRENCIES.has(code.trim().toUpperCase()) && t("paperwork.errors.choose_currency")}
              />
            </FieldRow>
            <FieldRow>
              <DateField name="dueDate" label={t("paperwork.invoice.due")} />
              <TextField name="number" label={t("paperwork.invoice.number")} />
            </FieldRow>
            <TextField name="issuer" label={t("paperwork.invoice.issuer")} />
            <SubmitButton>{t("paperwork.invoice.add")}</SubmitButton>
          </>
        )}
      </Form>
    </Part>
  );
}
