/*
 * Edits the agreed terms of an offer and sends just the differences. The form holds figures as
 * typed text; offerTermsChanges compares them with the offer and returns either the name of a
 * wrong field or an object of changes. Validation uses the first outcome and the write uses the
 * second, so both go through changesIn. A new currency also brings in the offer's other amounts,
 * which OtherAmounts then shows for checking.
 */
import { useTranslation } from "react-i18next";
import { parse, toSnakeCase } from "@/kernel/api/record";
import { FigureTextField } from "@/kernel/form/FigureInput";
import { formatMinorForInput, parseAmountToMinor } from "@/kernel/format/typed-amount";
import { useFormat } from "@/kernel/format/useFormat";
import { FieldRow } from "@/kit/form/Field";
import { DateField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { VenueOffer } from "../work/records";
import { useVenueWork, useVenueWrite, VenueFormDialog } from "../work/venue-work";
import { BookingNote } from "./BookingNote";
import { HoldStaysNotice } from "./HoldStaysNotice";
import { hasGuarantee, hasPercent } from "./offer-form";
import { offerTermsChanges, type TermsValues } from "./offer-terms";
import { changeTerms } from "./offers";

/**
 * Leads from the problem that offerTermsChanges names to the form field that shows it: "amount"
 * puts its error on guarantee. The error text is looked up by the problem's name, not the field's.
 */
const FIELDS = {
  currency: "currency",
  amount: "guarantee",
  percent: "percent",
  setLength: "setLength",
  depositPercent: "depositPercent",
} as const;

/** The amounts that a new currency goes for too, by their names in the texts. */
const OTHERS = {
  expensesCents: "expenses",
  productionBudgetCents: "production",
  buyoutCents: "buyout",
  ticketPriceCents: "ticketPrice",
  depositCents: "deposit",
  agencyFeeCents: "agencyAmount",
} as const;
/**
 * Limits the names to amounts that have a label text.
 */
type Other = keyof typeof OTHERS;

/**
 * Tells a cleared field from one that was empty before: with 60 agreed, typing only spaces gives
 * true, but with null agreed it gives false and nothing is sent.
 */
const isEmptied = (typed: string, agreed: number | null): boolean => agreed !== null && !typed.trim();

/**
 * Amounts that are null or 0 are left out, as there is nothing to carry over.
 */
const othersOf = (offer: VenueOffer) => (Object.keys(OTHERS) as Other[]).filter((name) => offer[name]);

/** Changes what was agreed, as both sides have talked it over. */
export function OfferTermsDialog({ offer, onClose }: { offer: VenueOffer; onClose: () => void }) {
  const { t } = useTranslation("venueOps", { keyPrefix: "offers" });
  const { locale } = useFormat();
  const { brandId } = useVenueWork();
  // Writes an amount in the copy's own currency and the user's locale, so that parseAmountToMinor
  // can read it back with the same locale.
  const written = (copy: VenueOffer, name: Other | "guaranteeCents") =>
    formatMinorForInput(copy[name], copy.currency, locale, { allDecimals: true });
  // Absent figures become empty text, which isEmptied relies on. The version is kept among the
  // values, so it belongs to the copy that they were taken from.
  const valuesOf = (copy: VenueOffer) => ({
    currency: copy.currency,
    guarantee: written(copy, "guaranteeCents"),
    others: Object.fromEntries(othersOf(copy).map((name) => [name, written(copy, name)])),
    percent: String(copy.backendPercent ?? ""),
    showDate: copy.showDate,
    setLength: String(copy.setLengthMinutes ?? ""),
    depositPercent: String(copy.depositPercent ?? ""),
    dealType: copy.dealType,
    version: copy.version,
  });
  // Compares with the offer as it is now, not with the values that the form started from.
  const changesIn = (values: TermsValues) => offerTermsChanges(offer, values, locale);
  const save = useVenueWrite({
    write({ version, others, dealType, ...values }: ReturnType<typeof valuesOf>, attempt) {
      const changes = changesIn(values);
      // False unless the currency changed. In that case the other amounts aren't sent, even if
      // they were edited before the old currency was typed back in.
      const currency = typeof changes === "object" && changes.currency;
      // The figures are read anew in the new currency, since its minor units decide the result:
      // "500.00" gives 50000 where there are two decimals.
      const relabelled = Object.entries(currency ? others : {}).map(([name, typed]) => [
        name,
        parseAmountToMinor(typed, String(currency), locale),
      ]);
      // Later entries win, so the nulls for cleared fields stand over the compared changes.
      // Clearing the deposit percentage clears its due day too, and a deal type of only spaces is
      // sent as null. The deposit check below has to follow this, as it overrides a deposit amount
      // that came in with the currency.
      const body: Record<string, unknown> = {
        ...toSnakeCase(Object.fromEntries(relabelled)),
        ...(changes as object),
        ...(dealType !== offer.dealType && { deal_type: dealType.trim() || null }),
        ...(isEmptied(values.setLength, offer.setLengthMinutes) && { set_length_minutes: null }),
        ...(isEmptied(values.depositPercent, offer.depositPercent) && { deposit_percent: null, deposit_due_on: null }),
      };
      // A percentage takes the place of an amount.
      if (body.deposit_percent) body.deposit_cents = null;
      // Uses the version from the form in place of the offer's, so the request names the state
      // that the user was editing.
      return changeTerms(brandId, { ...offer, version }, body, attempt);
    },
    success: t("terms.saved"),
  });
  // The guarantee and percentage fields depend on the kind of deal. Currency, guarantee and other
  // amounts are named as undivided, because a figure means little without its currency.
  return (
    <VenueFormDialog
      title={t("terms.title")}
      draftPlace={`offer-terms/${offer.id}`}
      initialValues={valuesOf(offer)}
      valuesOf={(copy) => valuesOf(parse(VenueOffer, copy))}
      undivided={[["currency", "guarantee", "others"]]}
      validate={(values) => {
        // A text here is the name of a problem; it ends the validation before amounts are
        // compared.
        const found = changesIn(values);
        if (typeof found === "string") return { [FIELDS[found]]: t(`form.errors.${found}`) };
        // An offer without a deposit amount has no such entry in others, hence the empty text.
        const [fee, deposit] = [values.guarantee, values.others.depositCents ?? ""].map((typed) =>
          parseAmountToMinor(typed, values.currency, locale),
        );
        // A deposit of 60000 against a fee of 50000 is refused, an equal one passes. The check is
        // skipped if a percentage is filled in, or if either amount is missing, unreadable or 0.
        const isTooMuch = !values.depositPercent.trim() && !!fee && !!deposit && deposit > fee;
        return { depositPercent: isTooMuch && t("form.errors.deposit") };
      }}
      onSubmit={save}
      onClose={onClose}
    >
      <p className="tw:text-ink-soft">{t("terms.intro")}</p>
      <FieldRow>
        {hasGuarantee(offer.dealKind) && (
          <>
            <TextField
              name="guarantee"
              label={t("form.guarantee")}
              inputMode="decimal"
              required={offer.dealKind !== "other" && t("form.errors.amount")}
            />
            <TextField name="currency" label={t("form.currency")} maxLength={3} required={t("form.errors.currency")} />
          </>
        )}
        {hasPercent(offer.dealKind) && (
          <FigureTextField
            name="percent"
            label={t("form.percent")}
            decimals={2}
            endIcon={<span aria-hidden>%</span>}
            required={t("form.errors.percent")}
          />
        )}
        <DateField name="showDate" label={t("form.showDate")} />
        <FigureTextField name="setLength" label={t("form.setLength")} />
        <FigureTextField
          name="depositPercent"
          label={t("form.depositPercent")}
          decimals={2}
          endIcon={<span aria-hidden>%</span>}
        />
      </FieldRow>
      <TextField name="dealType" label={t("form.dealType")} hint={t("form.dealTypeHint")} />
      <HoldStaysNotice offer={offer} />
      <OtherAmounts offer={offer} />
      {offer.eventId && <BookingNote isChanging eventId={offer.eventId} offerId={offer.id} />}
    </VenueFormDialog>
  );
}

/** In a new currency these keep their figures, which somebody has to look at. */
function OtherAmounts({ offer }: { offer: VenueOffer }) {
  const { t } = useTranslation("venueOps", { keyPrefix: "offers" });
  const { locale } = useFormat();
  // Brought into the form of a currency code before comparing, so " eur " counts as "EUR".
  const currency = useForm<TermsValues>().values.currency.trim().toUpperCase();
  const names = othersOf(offer);
  // Waits for three letters, so the fields don't appear at "EU". They also stay away in the agreed
  // currency and when the offer has no other amounts.
  if (!/^[A-Z]{3}$/.test(currency) || currency === offer.currency || !names.length) return null;
  // The names with a dot reach into the form's nested others. The check refuses what can't be read
  // as an amount, while a 0 passes it.
  return (
    <>
      <Callout iconName="warning">{t("terms.otherAmounts", { currency })}</Callout>
      <FieldRow>
        {names.map((name) => (
          <TextField
            key={name}
            name={`others.${name}`}
            label={t(`form.${OTHERS[name]}`)}
            inputMode="decimal"
            required={t("form.errors.amount")}
            check={(typed) => parseAmountToMinor(typed, currency, locale) === null && t("form.errors.amount")}
          />
        ))}
      </FieldRow>
    </>
  );
}
