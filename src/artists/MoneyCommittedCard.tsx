/*
 * Shows the agreed spending, one total for each currency, in two steps: the contracts context
 * tells whether the viewer may read, and only then are the commitments fetched. The outcome is a
 * notice with a retry, the card, or nothing at all. A refusal of access counts as nothing to show,
 * not as a failure.
 */
import { useQuery } from "@tanstack/react-query";
import { isAccessDeniedError } from "@/kernel/api/failures";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { contractsContextQuery } from "./contracts";
import { commitmentsQuery } from "./payments-due";
import { useContractsLabels } from "./useContractsLabels";

interface MoneyCommittedCardProps {
  eventId: string;
  onOpenContracts?: () => void;
}

/** What the event has agreed to pay so far; nothing for those who may not read it. Needs the `eventContracts` texts. */
export function MoneyCommittedCard({ eventId, onOpenContracts }: MoneyCommittedCardProps) {
  const { t, money } = useContractsLabels();
  const context = useQuery(contractsContextQuery(eventId));
  const mayRead = !!context.data?.viewer.canRead;
  // Without `enabled`, the amounts would be requested before the right to read them is known.
  const commitments = useQuery({ ...commitmentsQuery(eventId), enabled: mayRead });
  const totals = commitments.data?.totals ?? [];
  // The context stands first, so it is the one retried if both have failed. A query that still has
  // earlier data isn't a failure, and its figures stay.
  const failed = [context, commitments].find(({ error, data }) => error && !data && !isAccessDeniedError(error));
  if (failed)
    return (
      <Callout iconName="warning" role="alert">
        {t("committed.loadFailed")}
        <Button size="sm" variant="tertiary" isLoading={failed.isFetching} onClick={() => void failed.refetch()}>
          {t("actions.retry")}
        </Button>
      </Callout>
    );
  // Loading, a missing right and an event without commitments all end here.
  if (!mayRead || !totals.length) return null;
  return (
    <Card
      title={t("committed.title")}
      subtitle={t("committed.body")}
      rightAction={
        onOpenContracts && (
          <Button size="sm" variant="tertiary" onClick={onOpenContracts}>
            {t("committed.open")}
          </Button>
        )
      }
      contentClassName="tw:flex tw:flex-wrap tw:gap-x-10 tw:gap-y-4"
      data-walkthrough="em-contracts-committed"
    >
      {totals.map(({ currency, totalCents, ordersCents, costsCents, hireCents }) => (
        <div key={currency}>
          <div className="tw:text-2xl tw:font-semibold tw:tabular-nums">{money(totalCents, currency)}</div>
          <div className="tw:text-sm tw:text-ink-soft">
            {t(hireCents > 0 ? "committed.splitWithHire" : "committed.split", {
              orders: money(ordersCents, currency),
              costs: money(costsCents, currency),
              hire: money(hireCents, currency),
            })}
          </div>
        </div>
      ))}
    </Card>
  );
}
