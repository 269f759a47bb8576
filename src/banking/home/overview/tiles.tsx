/*
 * Builds three cards for a brand's banking home: what waits for someone, a few events whose
 * payouts need a look, and shortcuts to common pages. The first leaves its reads to
 * useBankingAttention and turns the result into rows, the second runs its own query, and the third
 * depends on a role check alone. They share no state, only the brand id that each receives and the
 * walkthrough whose anchors they carry.
 */
import { useQuery } from "@tanstack/react-query";
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { Icon, type IconName } from "@/kit/icons/Icon";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { LoadState } from "@/kit/status/LoadState";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { vaultOverviewWalkthrough } from "@/kit/walkthrough/definitions/banking";
import { bankingEventsQuery } from "../../events/banking-event";
import { PayoutBadge } from "../events/badges";
import { eventMoneyAddress } from "../../event-payees";
import { eventDatesText, shownPayoutState } from "../events/event-money";
import { useBankingAttention } from "./useBankingAttention";

const { anchors } = vaultOverviewWalkthrough;
const EVENTS_SHOWN = 5;

type Props = { brandId: string };

export function AttentionTile({ brandId }: Props) {
  const { t } = useTranslation("vault", { keyPrefix: "home.attention" });
  const attention = useBankingAttention(brandId);
  const {
    openTasks,
    pendingPayment,
    batchesAwaitingApproval: batches,
    recurringAwaitingApproval: recurring,
  } = attention;
  // The words are the React key too, so two rows must not read the same.
  const row = (words: string, action: ReactNode) => (
    <RecordRow key={words} title={words}>
      {action}
    </RecordRow>
  );
  // `page` joins the address as it is, which lets it carry a query string. A caller must therefore
  // encode any value it puts there, as is done for the transfer id below.
  const linkRow = (words: string, page: string, label: string) =>
    row(
      words,
      <Button as={Link} to={`/brand/${brandId}/banking/${page}`} size="sm" variant="tertiary">
        {label}
      </Button>,
    );
  // Conditions that fail leave false or null behind, and the filter drops these so that
  // `rows.length` counts real rows only. A pending payment can give two rows, one to verify it and
  // one to look at it. With two batches, no recurring payments and nothing else, a single row is
  // left.
  const rows = [
    attention.pendingPaymentNeedsVerification &&
      row(
        t("verifyPayment"),
        <Button
          size="sm"
          variant="tertiary"
          isLoading={attention.verifyingPendingPayment}
          onClick={attention.verifyPendingPayment}
        >
          {t("verify")}
        </Button>,
      ),
    pendingPayment &&
      linkRow(t("pendingPayment"), `transfers?transfer=${encodeURIComponent(pendingPayment.transferId)}`, t("check")),
    batches > 0 && linkRow(t("batches", { count: batches }), "payment-batches?status=awaiting_approval", t("review")),
    recurring > 0 && linkRow(t("recurring", { count: recurring }), "recurring-payments", t("review")),
    !!openTasks?.count &&
      linkRow(t(openTasks.hasMore ? "manyTasks" : "tasks", { count: openTasks.count }), "action-center", t("seeTasks")),
  ].filter(Boolean);

  function content() {
    // Waits for all the reads, so that rows don't turn up one after another.
    if (attention.isLoading) return <LoadingPanel rows={1} />;
    if (rows.length) return <RecordList>{rows}</RecordList>;
    // Claims that nothing waits only if no read failed, because an empty list proves nothing after
    // a failure. The retry panel is then shown alone, whereas rows from the reads that worked stay
    // above it.
    return !attention.isError && <p className="tw:text-sm tw:text-ink-soft">{t("nothing")}</p>;
  }
  return (
    <Card title={t("title")} data-walkthrough={anchors.attention} contentClassName="tw:flex tw:flex-col tw:gap-3">
      {content()}
      {attention.isError && <RetryPanel title={t("error")} onRetry={attention.retry} />}
    </Card>
  );
}

export function EventsTile({ brandId }: Props) {
  const { t } = useTranslation("vault");
  const { key, fetchPage } = bankingEventsQuery(brandId);
  // The extra key part keeps this short array apart from the pages cached under `key`, while an
  // invalidation of `key` still reaches it, as query keys match by prefix.
  const events = useQuery({
    queryKey: [...key, "to-check"],
    async queryFn({ signal }) {
      const read = (filter: string) => fetchPage({ page: 1, pageSize: 50, search: "", filters: { filter } }, signal);
      // Both filters are read at once, and if either read fails the whole query does. Rows from
      // the first come before those from the second: if four on hold and three late ones pass the
      // state check below, the list shows the four and one late one.
      const pages = await Promise.all([read("on_hold"), read("payout_due")]);
      // A payout that is on its way in time needs nobody.
      return pages
        .flatMap(({ rows }) => rows)
        .filter(({ payout }) => ["on_hold", "late"].includes(shownPayoutState(payout, Date.now())))
        .slice(0, EVENTS_SHOWN);
    },
  });
  return (
    <Card
      title={t("home.events.title")}
      data-walkthrough={anchors.events}
      rightAction={
        <Button as={Link} to={`/brand/${brandId}/banking/events`} size="sm" variant="tertiary">
          {t("home.events.seeAll")}
        </Button>
      }
    >
      <LoadState
        of={events}
        failedTitle={t("events.errors.load")}
        loading={<LoadingPanel rows={3} label={t("home.events.loading")} />}
        empty={
          <EmptyState iconName="events" title={t("home.events.emptyTitle")} description={t("home.events.emptyBody")} />
        }
      >
        {(rows) => (
          <RecordList>
            {rows.map((event) => (
              <RecordRow
                key={event.eventId}
                title={
                  <Link className="tw:link" to={eventMoneyAddress(brandId, event.eventId)}>
                    {event.name}
                  </Link>
                }
                notes={eventDatesText(event)}
              >
                <PayoutBadge {...event} />
              </RecordRow>
            ))}
          </RecordList>
        )}
      </LoadState>
    </Card>
  );
}

/**
 * `label` is both the translation key and the React key, so it must be unique among the actions.
 * `page` is whatever follows `/banking/`, query string included.
 */
type QuickAction = [icon: IconName, label: string, page: string];
/**
 * Has a name of its own because it is offered with and without the right to move money.
 */
const STATEMENT: QuickAction = ["download", "downloadStatement", "statements"];
const QUICK_ACTIONS: QuickAction[] = [
  ["money-send", "paySomeone", "transfers?create=1"],
  ["users", "paySeveral", "payment-batches/new"],
  ["credentials", "issueCard", "cards"],
  ["receipt", "createInvoice", "invoices"],
  STATEMENT,
];

export function QuickActions({ brandId }: Props) {
  const { t } = useTranslation("vault", { keyPrefix: "home.actions" });
  // Without that right the full list gives way to the statement link alone, as the other shortcuts
  // lead to paying, cards or invoices.
  const actions = useMay("brand.moveMoney") ? QUICK_ACTIONS : [STATEMENT];
  return (
    <Card title={t("title")} data-walkthrough={anchors.quickActions}>
      <nav aria-label={t("title")} className="tw:flex tw:flex-col tw:gap-2">
        {actions.map(([icon, label, page]) => (
          <Button
            key={label}
            as={Link}
            to={`/brand/${brandId}/banking/${page}`}
            variant="tertiary"
            className="tw:w-full tw:justify-items-start"
            startIcon={<Icon name={icon} />}
          >
            {t(label)}
          </Button>
        ))}
      </nav>
    </Card>
  );
}
