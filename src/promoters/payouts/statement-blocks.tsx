/*
 * Holds the display pieces that the payouts views share, for a status, ready sums, a history and a
 * list that is shown in part. Status codes turn into words in one hook, so the badge and the
 * statement history use the same terms. StatementHistoryList gives its entries titles and leaves
 * the drawing to PayoutHistory, which also takes entries titled elsewhere.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { StatusBadge } from "@/kit/badges/StatusBadge";
import { Timeline, TimelineItem } from "@/kit/display/Timeline";
import { ShowMoreButton } from "@/kit/table/ShowMoreButton";
import { formatCommissionMoney } from "../commission/describe-commission";
import type { PayoutActor, ReadyAmount, StatementHistoryEntry } from "./statement-records";

/**
 * The codes that have a text of their own. One that isn't listed reads as "other", so a new status
 * needs an entry here besides its translation. The list mixes in "failed", a payout state that the
 * badge can show in place of the status.
 */
const STATUSES = ["open", "approved", "in_payment", "paid", "failed", "cancelled", "written_off"];

function useStatusLabel() {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "statements.status" });
  return (status: string) => t(STATUSES.includes(status) ? status : "other");
}

/** A statement whose payment failed is approved still, and waits for another. */
export function StatementStatusBadge({ status, payoutState }: { status: string; payoutState?: string }) {
  const labelOf = useStatusLabel();
  // A failed payment replaces "approved" only: a cancelled statement with a failed payment still
  // reads as cancelled, and an approved one whose payout state is anything else stays approved.
  const shown = status === "approved" && payoutState === "failed" ? payoutState : status;
  return <StatusBadge status={shown} text={labelOf(shown)} />;
}

/**
 * Sums in different currencies can't be added up, so each gets its own line. The currency is also
 * the key, which means that a currency may occur only once in amounts.
 */
export function ReadyAmountsList({ amounts, emptyText }: { amounts: ReadyAmount[]; emptyText: string }) {
  if (!amounts.length) return <span className="tw:font-normal tw:text-ink-soft">{emptyText}</span>;
  return (
    <span className="tw:flex tw:flex-col tw:tabular-nums">
      {amounts.map(({ amountMinor, currency, exponent }) => (
        <span key={currency}>{formatCommissionMoney(amountMinor, currency, exponent)}</span>
      ))}
    </span>
  );
}

export function useActorName() {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "statements.actors" });
  // Only a person appears by name. The other kinds show their translated kind even if a name was
  // sent, and so does a person without a name.
  return ({ kind, name }: PayoutActor) => (kind === "person" && name) || t(kind);
}

interface PayoutHistoryProps {
  /**
   * A ready title takes the place of the status code, which lets histories with other kinds of
   * steps use the same timeline.
   */
  history: (Omit<StatementHistoryEntry, "toStatus"> & { title: string })[];
  emptyText: string;
  /** Stands for every actor: a promoter doesn't learn who in the team acted. */
  fallbackActor?: string;
}

export function PayoutHistory({ history, emptyText, fallbackActor }: PayoutHistoryProps) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "statements.history" });
  const format = useFormat();
  const nameOf = useActorName();
  if (!history.length) return <p className="tw:text-ink-soft">{emptyText}</p>;
  // The entries have no id, so their place in the list serves as the key.
  return (
    <Timeline>
      {history.map(({ title, createdAt, actor, reason }, place) => (
        <TimelineItem
          key={place}
          spacing="compact"
          title={title}
          timestamp={format.moment(createdAt, { fallback: "" })}
          meta={t("by", { actor: fallbackActor ?? nameOf(actor) })}
        >
          {reason && t("reason", { reason })}
        </TimelineItem>
      ))}
    </Timeline>
  );
}

export function StatementHistoryList(props: { history: StatementHistoryEntry[]; fallbackActor?: string }) {
  const { t } = useTranslation("promoterCommission");
  const labelOf = useStatusLabel();
  const history = props.history.map((entry) => ({ ...entry, title: labelOf(entry.toStatus) }));
  // The titled history has to come after the spread, or the untitled one from props would replace
  // it.
  return <PayoutHistory {...props} history={history} emptyText={t("statements.history.empty")} />;
}

interface LinesShownFooterProps {
  shown: number;
  total: number;
  hasMore: boolean;
  isLoading: boolean;
  onShowMore: () => void;
}

export function LinesShownFooter({ shown, total, hasMore, isLoading, onShowMore }: LinesShownFooterProps) {
  const { t } = useTranslation("promoterCommission", { keyPrefix: "statements.lines" });
  const format = useFormat();
  // With a total of 0 there is no footer, so the text "0 of 0" never appears.
  if (!total) return null;
  return (
    <div className="tw:flex tw:items-center tw:justify-between tw:gap-2 tw:text-sm tw:text-ink-soft">
      {t("shown", { shown: format.number(shown), total: format.number(total) })}
      <ShowMoreButton of={{ hasMore, isLoadingMore: isLoading, showMore: onShowMore }} label={t("showMore")} />
    </div>
  );
}
