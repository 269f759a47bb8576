/*
 * Shows the form that sets up a recurring or one-off payment and sends it. The form holds a draft,
 * which is validated, turned into a request body and handed to `create`, whose state also decides
 * what the dialog shows when the outcome is unclear. The rhythm fields work on the same draft and
 * keep the first day in step with the weekday or the day of the month. One `today`, taken when the
 * dialog opens, serves the validation, the limits and the first day.
 */
import { useQuery } from "@tanstack/react-query";
import { addDays } from "date-fns";
import { useEffect, useEffectEvent, useState } from "react";
import { useTranslation } from "react-i18next";
import { FormFailure } from "@/kernel/form/Form";
import { FormDialog } from "@/kernel/form/FormDialog";
import { KeptInMemory } from "@/kernel/form/KeptInMemory";
import { notifyError } from "@/kernel/store/notices";
import { Button } from "@/kit/actions/Button";
import { parseDateValue } from "@/kit/date-picker/date-values";
import { FieldRow } from "@/kit/form/Field";
import { DateField, SelectField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { useForm } from "@/kit/form/useForm";
import { Callout } from "@/kit/status/Callout";
import { AmountWithCurrencyField } from "../../money/AmountField";
import { readMoney } from "../../money/amounts";
import { isRequestIdReused } from "../../banking-errors";
import { BankingEventField } from "../../events/BankingEventField";
import { beneficiaryCurrency, beneficiaryDisplayName } from "../../recipients/beneficiary";
import { RecipientField } from "../../recipients/RecipientField";
import { useBankingWrite } from "../../useBankingWrite";
import { payOnLimits, purposeOptions, worded } from "../payment-rules";
import { settledTransfersQuery } from "../transfers/transfer-service";
import { buildRecurringPaymentBody, createRecurringPayment, recurringFailureText } from "./recurring-payment";
import { daysOfFirst, firstDayFor, validateRecurringDraft, weekdayLabel, WEEKDAYS } from "./recurring-payment";
import type { RecurringPaymentBody, RecurringPaymentDraft } from "./recurring-payment";

/**
 * A status without an entry gets the "settingUp" toast, while "failed" is handled before this is
 * looked up.
 */
const TOASTS: Record<string, string> = { active: "created", awaitingApproval: "awaitingApproval" };

export function RecurringPaymentDialog({ brandId, onClose }: { brandId: string; onClose: () => void }) {
  const { t } = useTranslation("vaultPayments");
  // Kept in state so that a render after midnight doesn't move the limits or the first day under a
  // half-filled form.
  const [today] = useState(() => new Date());
  // The draft holds no more than the recipient's id, so the name for the summary is kept beside it
  // and has to be restored separately.
  const [payeeName, setPayeeName] = useState<string>();
  // Besides sending, this tells the form whether the outcome is unclear and whether it can be
  // checked again. The cancel label, isTrifle and the callout below depend on that.
  const create = useBankingWrite({
    brandId,
    creates: "vrp",
    // Entered again after a lost answer, it is the same payment even where its words or its first day differ.
    identity: (body: RecurringPaymentBody) => [body.beneficiary_id, body.amount, body.currency, body.every],
    write: (body: RecurringPaymentBody, attempt) => createRecurringPayment(brandId, body, attempt),
    // Built from the body alone, except for the name. An amount that can't be read becomes an
    // empty list: null turns into [[]], which flat() makes [].
    summary: ({ amount, currency }) => ({
      kind: "setUpRecurringPayment",
      payeeName,
      amounts: [readMoney(amount, currency) ?? []].flat(),
    }),
    // The request can succeed and still answer with the status "failed". That isn't thrown, so it
    // is reported here, and the success toast below stays away. The dialog closes in both cases.
    onSuccess({ status }) {
      if (status === "failed") notifyError(t("recurring.errors.rejected"));
      onClose();
    },
    success: ({ status }) => (status === "failed" ? undefined : t(`recurring.toast.${TOASTS[status] ?? "settingUp"}`)),
    failure: (failure, { currency }) =>
      isRequestIdReused(failure)
        ? undefined
        : (recurringFailureText(failure, currency) ?? t("recurring.errors.createFailed")),
  });

  // The initial startsOn is worked out from the same rhythm as the initial fields: monthly, on day
  // 1. Whoever changes one of these defaults must change the other, or the form opens with a first
  // day that doesn't fit. The body also gets the browser's time zone when it is submitted.
  return (
    <FormDialog<RecurringPaymentDraft>
      title={t("recurring.form.title")}
      submitLabel={t("recurring.form.submit")}
      cancelLabel={create.isUnclear ? t("recurring.checking.close") : undefined}
      draftName={false}
      staysWhileSubmitting
      initialValues={{
        beneficiaryId: "",
        amount: "",
        currency: "",
        reference: "",
        purpose: "",
        every: "month",
        weekday: "monday",
        monthDay: "1",
        startsOn: firstDayFor({ every: "month", weekday: "monday", monthDay: "1", startsOn: "" }, today),
        endsOn: "",
        eventId: "",
      }}
      validate={(draft) => worded(validateRecurringDraft(draft, today), (key) => t(`recurring.errors.${key}`))}
      onSubmit={(draft) => create(buildRecurringPaymentBody(draft, Intl.DateTimeFormat().resolvedOptions().timeZone))}
      isTrifle={() => !!create.checkAgain}
      onClose={onClose}
    >
      {({ values: { currency }, set, forgetErrors }) => (
        <>
          <KeptInMemory beside={payeeName} onRestore={setPayeeName} />
          <p className="tw:text-ink-soft">{t("recurring.form.intro")}</p>
          <RecipientField
            name="beneficiaryId"
            brandId={brandId}
            required
            onPick={(recipient) => {
              setPayeeName(beneficiaryDisplayName(recipient));
              // A recipient without a currency of their own leaves the chosen one as it is.
              const own = beneficiaryCurrency(recipient) || currency;
              set("currency", own);
              // An amount typed in one currency mustn't be sent in another. Going from EUR to a
              // recipient with GBP empties the amount; it stays if no currency was chosen before
              // or if the currency is the same.
              if (currency && own !== currency) set("amount", "");
            }}
          />
          <div className="tw:flex tw:flex-col tw:gap-1.5">
            <AmountWithCurrencyField name="amount" required currencyField={{ name: "currency" }} />
            <p className="tw:text-sm tw:text-ink-soft">
              {currency ? t("recurring.form.paidFrom", { currency }) : t("recurring.form.paidFromNoCurrency")}
            </p>
          </div>
          <RhythmFields {...{ brandId, today }} />
          <FieldRow>
            <SelectField
              name="purpose"
              required
              label={t("builder.field.purpose")}
              placeholder={t("builder.placeholder.purpose")}
              options={purposeOptions()}
            />
            <TextField
              name="reference"
              label={t("builder.field.reference")}
              hint={t("recurring.form.referenceHint")}
              placeholder={t("recurring.form.referencePlaceholder")}
            />
          </FieldRow>
          <BankingEventField name="eventId" brandId={brandId} hint={t("recurring.form.eventHint")} />
          {create.isUnclear && (
            <Callout iconName="warning">
              <FormFailure isSaid />
              <p className="tw:font-semibold">{t("recurring.checking.title")}</p>
              <p>{t("recurring.checking.body")}</p>
              {create.checkAgain && (
                <Button
                  variant="tertiary"
                  className="tw:mt-2"
                  isLoading={create.isPending}
                  onClick={() => {
                    // Clears the messages of the earlier attempt before the check starts, so that
                    // they don't stand beside its result.
                    forgetErrors();
                    void create.checkAgain?.();
                  }}
                  data-confirms
                >
                  {t("recurring.checking.checkAgain")}
                </Button>
              )}
            </Callout>
          )}
        </>
      )}
    </FormDialog>
  );
}

/** How often and from when. The first payment is always on the day that the others name. */
function RhythmFields({ brandId, today }: { brandId: string; today: Date }) {
  const { t } = useTranslation("vaultPayments");
  // Without arguments this reads the form around it, so RhythmFields has to be rendered inside the
  // FormDialog.
  const { values, patch } = useForm<RecurringPaymentDraft>();
  const { every } = values;
  // Turns true when somebody picks a first day and isn't set back here. From then on moveFirst
  // passes that day along, and paid days are no longer skipped.
  const [isChosen, setChosen] = useState(false);
  /** Until somebody chooses the first day, it is the next one that the others name. */
  function moveFirst(change: Partial<RecurringPaymentDraft>): void {
    // The order of the spreads matters: the change overrides the old values, and startsOn is
    // emptied last. With monthDay changed to "15" and no day chosen, firstDayFor gets "15" and an
    // empty startsOn. It must get the change this way because `values` still holds the old day.
    const rhythm = { ...values, ...change, ...(!isChosen && { startsOn: "" }) };
    // If firstDayFor finds no day, the field keeps the one it had. The change and the new day go
    // into one patch, so the two stay together.
    patch({ ...change, startsOn: firstDayFor(rhythm, today) || values.startsOn });
  }
  const { data: sent } = useQuery(settledTransfersQuery(brandId));
  // Says whether a settled transfer went to the same recipient on the proposed first day. The
  // amount isn't compared. A day that the user picked is left alone, and so is a one-off payment.
  const isPaidThen =
    !isChosen &&
    every !== "once" &&
    sent.some((each) => each.beneficiaryId === values.beneficiaryId && each.transferDate === values.startsOn);
  // An effect event sees the latest values without making the effect below depend on all of them.
  const skipDay = useEffectEvent(() => {
    // If 2027-03-01 is already paid, the search starts from 2027-03-02, so a payment on day 1 of
    // the month moves to 2027-04-01. startsOn is emptied so that the paid day isn't taken as
    // given.
    const nextDay = addDays(parseDateValue(values.startsOn)!, 1);
    patch({ startsOn: firstDayFor({ ...values, startsOn: "" }, nextDay) });
  });
  // Whoever automates or replaces the rent that was paid today would pay it again.
  useEffect(() => {
    // startsOn is a dependency because the next day may be paid too. isPaidThen would then stay
    // true, and without startsOn the effect wouldn't run a second time.
    if (isPaidThen) skipDay();
  }, [isPaidThen, values.startsOn]);
  return (
    <>
      <FieldRow>
        <SelectField
          name="every"
          required
          label={t("recurring.form.every")}
          onChange={(chosen) => moveFirst({ every: chosen as RecurringPaymentDraft["every"] })}
          options={[
            { value: "week", label: t("recurring.form.everyWeek") },
            { value: "month", label: t("recurring.form.everyMonth") },
            { value: "once", label: t("recurring.form.once") },
          ]}
        />
        {every === "week" && (
          <SelectField
            name="weekday"
            required
            label={t("recurring.form.weekday")}
            onChange={(weekday) => moveFirst({ weekday })}
            options={WEEKDAYS.map((value) => ({ value, label: weekdayLabel(value) }))}
          />
        )}
        {every === "month" && (
          <TextField
            name="monthDay"
            required
            inputMode="numeric"
            label={t("recurring.form.monthDay")}
            hint={t("recurring.form.monthDayHint")}
            onChange={(monthDay) => moveFirst({ monthDay })}
          />
        )}
      </FieldRow>
      <FieldRow>
        <DateField
          name="startsOn"
          required
          label={t(every === "once" ? "recurring.form.payOn" : "recurring.form.startsOn")}
          hint={t("recurring.form.startsOnHint")}
          onChange={(startsOn) => {
            // Has to be set along with the patch, or the next change of the rhythm would replace
            // the picked day.
            setChosen(true);
            // The weekday and the day of the month follow the picked date, so the rhythm and its
            // first payment don't contradict each other.
            patch({ startsOn, ...daysOfFirst(startsOn) });
          }}
          {...payOnLimits(today)}
        />
        {every !== "once" && (
          <DateField
            name="endsOn"
            minDate={today}
            label={t("recurring.form.endsOn")}
            hint={t("recurring.form.endsOnHint")}
            placeholder={t("recurring.form.endsOnPlaceholder")}
          />
        )}
      </FieldRow>
    </>
  );
}
