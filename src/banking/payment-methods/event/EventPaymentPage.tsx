/*
 * Lays out the payment page of the open event: its payment method, its payment plans and its fixed
 * quotas, each under a condition of its own. The shell is keyed by the event's id, so moving to
 * another event remounts the sections and drops their local state, such as an open dialog.
 */
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { getRouteConfig } from "@/kernel/frame/white-label";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { offersPaymentPlans, PaymentPlanSection } from "@/tickets/PaymentPlanSection";
import { EventPaymentMethodSection } from "./EventPaymentMethodSection";
import { FixedQuotaSection } from "./FixedQuotaSection";

export function EventPaymentPage() {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  // The route's configuration can hide the method section; where it says nothing, the section is
  // shown.
  const displaySection = getRouteConfig("/event/:id/payment").children?.EventPaymentMethod?.displaySection ?? true;
  return (
    <DashboardSectionShell
      key={event.id}
      title={t("paymentPage.title")}
      subtitle={t("paymentPage.subtitle")}
      width="focused"
    >
      {displaySection && <EventPaymentMethodSection event={event} />}
      {offersPaymentPlans(event) && <PaymentPlanSection event={event} />}
      {event.flagIsFixedQuotaAvailable && <FixedQuotaSection event={event} />}
    </DashboardSectionShell>
  );
}
