/*
 * Shows the payment plan of the open event, or an explanation when the event can't have one. The
 * section is keyed by event id, so moving to another event mounts it afresh and no state of the
 * previous event carries over.
 */
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { offersPaymentPlans, PaymentPlanSection } from "@/tickets/PaymentPlanSection";

export function EventPaymentPage() {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  return (
    <DashboardSectionShell title={t("paymentPage.title")} subtitle={t("paymentPage.subtitle")} width="focused">
      {offersPaymentPlans(event) ? (
        <PaymentPlanSection key={event.id} event={event} />
      ) : (
        <EmptyState
          iconName="payments"
          title={t("paymentPlan.unavailable")}
          description={t("paymentPlan.unavailableHint")}
        />
      )}
    </DashboardSectionShell>
  );
}
