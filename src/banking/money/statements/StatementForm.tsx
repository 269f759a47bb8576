/*
 * Lets a brand request a statement or an activity export for a chosen period, currency and format.
 * The balances and the brand's country supply the currency options, and the chosen kind decides
 * which formats and currencies apply. On submit the period is validated first, then the draft is
 * turned into a body and posted with the attempt's request id. Success refreshes the brand's
 * statement queries, while failures become texts the user can act on.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { failureCode, ShownFailure } from "@/kernel/api/failures";
import type { Brand } from "@/kernel/brands/brand";
import { Form, FormFailure, SubmitButton } from "@/kernel/form/Form";
import { useFormat } from "@/kernel/format/useFormat";
import { asDayText } from "@/kit/date-picker/date-values";
import { periodDays } from "@/kit/date-picker/period";
import { PeriodPicker } from "@/kit/date-picker/PeriodPicker";
import { Field, FieldRow } from "@/kit/form/Field";
import { RadioField, SelectField } from "@/kit/form/fields";
import { Card } from "@/kit/layout/Card";
import { vaultPaymentsKeys } from "../../banking-keys";
import { bankingPath } from "../../requests/banking-reads";
import { currenciesForCountry } from "../../currencies";
import { useBankingWrite } from "../../useBankingWrite";
import { failureText } from "../failure-text";
import { useBalances } from "../useBalances";
import { FORMATS, rangeProblem, statementBodyOf, type StatementRequestForm } from "./statement-request";
import { EXPORTS_PATH } from "./statement-service";

export function StatementForm({ brand }: { brand: Brand }) {
  const { t } = useTranslation("vaultPayments", { keyPrefix: "statements" });
  const format = useFormat();
  // Kept in state so that the picker gets the same Date object on each render; validate reads the
  // clock anew.
  const [today] = useState(() => new Date());
  const { currencies: held } = useBalances(brand.id);
  // The country's first currency, or USD for a country that has none.
  const [own = "USD"] = currenciesForCountry(brand.country);
  // The brand's own currency is preselected only if it is held. With EUR held and GBP as own, the
  // default is USD.
  const defaultCurrency = held.includes(own) ? own : "USD";
  // The default is added because it may not be held, and the Set drops it when it is. Held EUR
  // with default USD gives both; with no balances, USD alone remains.
  const currencyOptions = [...new Set([...held, defaultCurrency])].map((value) => ({ value, label: value }));

  // The same function yields the identity and the posted body, so a field added to the body also
  // counts in telling one request from another.
  const request = useBankingWrite({
    brandId: brand.id,
    creates: "vst",
    identity: statementBodyOf,
    write: (draft: StatementRequestForm, attempt) =>
      apiClient
        .post(
          bankingPath(brand.id, EXPORTS_PATH),
          { ...statementBodyOf(draft), request_id: attempt.requestId },
          attempt,
        )
        .catch((failure: unknown) => {
          // An unavailable provider gets its own message here, wrapped in ShownFailure. Other
          // failures are thrown on unchanged, because the failure handler below needs their code
          // or status to pick a text.
          const isDown = failureCode(failure) === "PROVIDER_UNAVAILABLE";
          throw isDown ? new ShownFailure(t("errors.providerUnavailable")) : failure;
        }),
    refreshes: { queryKey: vaultPaymentsKeys.statementsRoot(brand.id) },
    success: t("toast.requested"),
    // Returns undefined for a ShownFailure, which already carries its text. The map mixes failure
    // codes with an HTTP status, and a failure that matches none of them falls back to the general
    // message.
    failure: (failure) =>
      failure instanceof ShownFailure
        ? undefined
        : (failureText(failure, {
            CURRENCY_UNAVAILABLE: t("errors.currencyUnavailable"),
            FORMAT_UNAVAILABLE: t("errors.formatUnavailable"),
            429: t("errors.tooManyRequests"),
          }) ?? t("errors.requestFailed")),
  });

  function validate({ period }: StatementRequestForm) {
    // Today is taken at validation, so a form left open past midnight is judged by the new day.
    const problem = rangeProblem(periodDays(period), asDayText(new Date()));
    // The problem's name doubles as the end of a text key, rangeTooLong giving
    // errors.rangeTooLong, so a new range rule needs a text of that name. Without a problem the
    // period stays undefined.
    return { period: problem && t(`errors.${problem}`) };
  }

  return (
    <Card title={t("formTitle")} data-walkthrough="vault-statements-form">
      <Form<StatementRequestForm>
        aria-label={t("formTitle")}
        className="tw:max-w-2xl"
        draftName={false}
        initialValues={{ kind: "statement", period: "lastMonth", currency: defaultCurrency, format: "pdf" }}
        validate={validate}
        onSubmit={request}
      >
        {({ values, patch }) => {
          // Either day can be missing while a custom range is incomplete, so the hint below
          // appears only once there is a start.
          const { from, to } = periodDays(values.period);
          // A statement needs one currency and has its format field locked; an activity export may
          // cover all currencies and leaves the format open.
          const isStatement = values.kind === "statement";
          // Changing the kind patches format and currency together, so the form never holds a
          // format the new kind doesn't offer. The format becomes the first of the new kind.
          // Activity resets the currency to the all-currencies option, and going back to a
          // statement keeps a currency picked meanwhile or takes the default.
          return (
            <>
              <RadioField<StatementRequestForm["kind"]>
                name="kind"
                label={t("kindLabel")}
                options={(["statement", "activity"] as const).map((value) => ({
                  value,
                  label: t(`kind.${value}`),
                  description: t(`kindHint.${value}`),
                }))}
                onChange={(kind) =>
                  patch({
                    format: FORMATS[kind][0],
                    currency: kind === "statement" ? values.currency || defaultCurrency : "",
                  })
                }
              />
              <Field<string>
                name="period"
                label={t("rangeLabel")}
                hint={from && t("rangeText", { from: format.venueDay(from), to: format.venueDay(to) })}
                data-walkthrough="vault-statements-range"
              >
                {({ id, value, set }) => (
                  <PeriodPicker
                    id={id}
                    label={t("rangeLabel")}
                    customLabel={t("range.custom")}
                    presets={["lastMonth", "thisMonth", "last3Months"]}
                    maxDate={today}
                    value={value}
                    onChange={set}
                  />
                )}
              </Field>
              <FieldRow>
                <SelectField
                  name="currency"
                  label={t("currencyLabel")}
                  placeholder={t("currencyPlaceholder")}
                  required={isStatement && t("errors.currencyRequired")}
                  options={
                    isStatement ? currencyOptions : [{ value: "", label: t("allCurrencies") }, ...currencyOptions]
                  }
                />
                <SelectField
                  name="format"
                  label={t("formatLabel")}
                  disabled={isStatement}
                  options={FORMATS[values.kind].map((value) => ({ value, label: t(`format.${value}`) }))}
                />
              </FieldRow>
              <FormFailure />
              <div className="tw:flex tw:flex-wrap tw:items-center tw:gap-3">
                <SubmitButton>{t("submit")}</SubmitButton>
                <p className="tw:text-sm tw:text-ink-soft">{t("madeForYouHint")}</p>
              </div>
            </>
          );
        }}
      </Form>
    </Card>
  );
}
