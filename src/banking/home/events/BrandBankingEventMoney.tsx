/*
 * Reads the event id from the route and the open brand's id, and shows that event's money. One
 * statement read decides what appears: a loading panel, a not-found card, a retry panel, or the
 * full page with statement, payout timeline and payees. The banking account's active flag is read
 * separately; it gates the finance help and goes to the payees panel as the condition for paying.
 */
import { useTranslation } from "react-i18next";
import { Link, useParams } from "react-router";
import { failureCode, failureStatus } from "@/kernel/api/failures";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { Button } from "@/kit/actions/Button";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { useNow } from "@/kit/status/useNow";
import { vaultEventMoneyWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import type { BankingEvent } from "../../events/banking-event";
import { useBankingAccount } from "../../account/useBankingAccount";
import { FinanceHelpPanel } from "../proposals/FinanceHelpPanel";
import { LifecycleBadge, PayoutBadge } from "./badges";
import { eventDatesText, payoutTimelineSteps, shownPayoutState, useEventStatement } from "./event-money";
import { EventPayeesPanel } from "./EventPayeesPanel";
import { EventStatementPanel } from "./EventStatementPanel";

const { anchors } = vaultEventMoneyWalkthrough;

export function BrandBankingEventMoney() {
  const { event = "" } = useParams();
  // The key remounts the body when the route moves to another event, so ticked payees or an open
  // dialog from one event can't carry over to the next.
  return <EventMoneyBody key={event} brandId={useOpenBrand().id} eventId={event} />;
}

function EventMoneyBody({ brandId, eventId }: { brandId: string; eventId: string }) {
  const { t } = useTranslation("vault", { keyPrefix: "eventMoney" });
  const { data: statement, error, isFetching, refetch } = useEventStatement(brandId, eventId);
  const { isActive } = useBankingAccount(brandId);
  // The walkthrough waits for the statement because the elements its anchors mark are rendered
  // only in the full page.
  useWalkthrough(vaultEventMoneyWalkthrough, { enabled: !!statement });
  const frame = {
    back: { to: `/brand/${brandId}/banking/events`, label: t("allEvents") },
    documentTitle: t("documentTitle"),
  };

  // Tests the data, not the error. A refresh that fails while a statement is still held therefore
  // keeps the page and adds an alert above it.
  if (!statement) {
    // Either the failure code or a plain 404 counts as gone. A gone event gets no retry button;
    // other failures do.
    const isGone = failureCode(error) === "EVENT_NOT_FOUND" || failureStatus(error) === 404;
    return (
      <DashboardSectionShell {...frame} title={t("loadingTitle")}>
        {!error && <LoadingPanel rows={6} label={t("loading")} />}
        {isGone && (
          <Card>
            <EmptyState iconName="warning" titleAs="h2" title={t("notFoundTitle")} description={t("notFoundBody")} />
          </Card>
        )}
        {error && !isGone && (
          <RetryPanel title={t("errorTitle")} message={t("errorBody")} isRetrying={isFetching} onRetry={refetch} />
        )}
      </DashboardSectionShell>
    );
  }

  // The event's own currency leads the list given to the payees panel, because the payee dialog
  // takes the first entry as its default. An event without a currency is filtered out, so the
  // statement's first currency leads instead. An event in GBP with GBP and EUR lines gives GBP,
  // GBP, EUR; the dialog drops the repeat when it builds its options.
  const { event, currencies } = statement;
  return (
    <DashboardSectionShell
      {...frame}
      title={event.name}
      subtitle={eventDatesText(event)}
      badge={<LifecycleBadge state={event.lifecycle} />}
      walkthroughId={anchors.intro}
    >
      {error && (
        <Callout role="alert" iconName="warning">
          {t("refreshError")}
        </Callout>
      )}
      <div className="tw:grid tw:gap-4 tw:lg:grid-cols-[3fr_2fr]">
        <EventStatementPanel statement={statement} />
        <PayoutTimelinePanel event={event} />
      </div>
      {isActive && <FinanceHelpPanel brandId={brandId} eventId={eventId} />}
      <EventPayeesPanel
        {...{ brandId, eventId }}
        currencies={[event.currency, ...currencies.map(({ currency }) => currency)].filter(Boolean)}
        canPay={isActive}
      />
    </DashboardSectionShell>
  );
}

function PayoutTimelinePanel({ event }: { event: BankingEvent }) {
  const { t } = useTranslation("vault");
  // Lateness depends on the current time as well as the payout, so it is worked out here. The
  // badge appears beside the title only when the payout is late; otherwise the timeline stands
  // alone.
  const isLate = shownPayoutState(event.payout, useNow(60_000)) === "late";
  return (
    <Card
      title={t("payoutTimeline.title")}
      rightAction={isLate && <PayoutBadge {...event} />}
      data-walkthrough={anchors.payout}
    >
      <Timeline ariaLabel={t("payoutTimeline.title")}>
        {payoutTimelineSteps(event, t).map(({ key, title, tone, detail }) => (
          <TimelineItem key={key} title={title} tone={tone}>
            {detail}
          </TimelineItem>
        ))}
      </Timeline>
      <Button as={Link} to={`/event/${event.eventId}/performance`} size="sm" variant="tertiary" className="tw:mt-5">
        {t("eventMoney.salesDetail")}
      </Button>
    </Card>
  );
}
