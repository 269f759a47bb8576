/*
 * Loads an event's payment plan into a form, saves it, and shows a preview of what is being typed.
 * The form's values reach the preview through `ReportValues`, which copies them into the state
 * `typed` of the section. A save first reads the plan afresh, lays the form's changes over it and
 * sends the whole; the answer then replaces the cached plan from which the section draws.
 */
import { useQuery, useQueryClient } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import type { Event } from "@/kernel/events/event";
import { Form } from "@/kernel/form/Form";
import { layOver } from "@/kernel/form/form-values";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { ToggleField } from "@/kit/form/fields";
import { useForm } from "@/kit/form/useForm";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { getEventCurrencyCodes } from "./event-currencies";
import {
  isNewPlan,
  settingsOf,
  toPaymentPlanBody,
  validatePaymentPlan,
  type PaymentPlanSettings,
} from "./payment-plan/payment-plan";
import { paymentPlanQuery, savePaymentPlan } from "./payment-plan/payment-plan-service";
import { PlanFields } from "./payment-plan/PlanFields";
import { PlanPreview } from "./payment-plan/PlanPreview";

/**
 * The first flag decides whenever it is set, even to false: false beside a true second flag gives
 * false. The second is asked only where the first is null or undefined.
 */
export const offersPaymentPlans = (event: Event): boolean =>
  !!(event.flagHasStripePaymentPlanCurrency ?? event.flagIsStripePaymentMethod);

/** An event's instalments and their preview. It needs the "events" catalogue, and stands outside any form. */
export function PaymentPlanSection({ event }: { event: Event }) {
  const { t } = useTranslation("events");
  const client = useQueryClient();
  const query = paymentPlanQuery(event.id);
  const plan = useQuery(query);
  // Undefined until the form has reported for the first time, so the first render has no preview.
  const [typed, setTyped] = useState<PaymentPlanSettings>();
  const currencies = getEventCurrencyCodes(event);
  // The first currency is the main one for the fields and the preview. An event without currencies
  // gives "" and an empty rest.
  const [currency = "", ...otherCurrencies] = currencies;
  const validate = (values: PaymentPlanSettings) => validatePaymentPlan(values, t);
  const save = useWrite({
    // `saved` holds the values the form counts as stored and `values` those now in it; both are
    // needed to tell what the user changed from what was there before.
    async write({ values, saved }: Record<"values" | "saved", PaymentPlanSettings>, attempt) {
      // The server takes the whole plan, so the changes go onto its copy of this moment.
      const now = await client.fetchQuery({ ...query, staleTime: 0 });
      // Whether the plan is new is also judged by the fresh copy, not by the one the form opened
      // with, as someone else may have created it meanwhile.
      const body = toPaymentPlanBody(layOver(settingsOf(now), saved, values, validate), currencies);
      return savePaymentPlan(event.id, body, isNewPlan(now), attempt);
    },
    // Puts the answer under the key that `plan` reads, so the section has the saved plan without
    // waiting for another request.
    onSuccess: (saved) => client.setQueryData(query.queryKey, saved),
    refreshes: { queryKey: query.queryKey },
    success: t("paymentPlan.saved"),
  });

  return (
    <LoadState of={plan} failedTitle={t("paymentPlan.failedToLoadPlan")}>
      {(stored) => (
        <>
          <Form
            aria-label={t("paymentPlan.title")}
            initialValues={settingsOf(stored)}
            draftPlace={`payment-plan/${event.id}`}
            validate={validate}
            onSubmit={(values, { saved }) => save({ values, saved })}
          >
            <Card title={t("paymentPlan.title")}>
              <ToggleField name="paymentPlanEnabled" label={t("paymentPlan.enable")} hint={t("paymentPlan.enableHint")}>
                <PlanFields currency={currency} otherCurrencies={otherCurrencies} />
              </ToggleField>
            </Card>
            <ReportValues to={setTyped} />
            <SaveBar />
          </Form>
          {typed?.paymentPlanEnabled && <PlanPreview eventId={event.id} currency={currency} settings={typed} />}
        </>
      )}
    </LoadState>
  );
}

/** Forms can't be nested, so the preview's own stands beside this one and is told its values. */
function ReportValues({ to }: { to: (values: PaymentPlanSettings) => void }) {
  const { values } = useForm<PaymentPlanSettings>();
  // The report waits for an effect because React doesn't allow setting another component's state
  // during render. `setTyped` keeps its identity, so the effect runs again only when the values
  // change.
  useEffect(() => to(values), [to, values]);
  return null;
}
