/*
 * Frames the first proposals of the queue in a card, or says that there is nothing to decide. The
 * caller passes both the proposals to draw and the full total, and the gap between them decides
 * whether the way to the whole list appears. Everything about deciding is passed on to the list;
 * the card itself reads only canDecide, for its wording.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import type { TodayProposal } from "../proposals";
import { ProposalList, type ProposalActions } from "./ProposalList";

interface ProposalQueueCardProps extends ProposalActions {
  proposals: readonly TodayProposal[];
  /** With those that aren't shown. */
  total: number;
  onSeeAll: () => void;
}

/** What Orin would like to do, and people decide. */
export function ProposalQueueCard({ proposals, total, onSeeAll, ...actions }: ProposalQueueCardProps) {
  const { t } = useTranslation("eventOps", { keyPrefix: "queue" });
  // With 12 in total and 5 passed in, the line speaks of 7 more, while the button and the badge
  // say 12. At 0 or below, the line and its button are left out.
  const more = total - proposals.length;
  return (
    <Card
      icon="intelligence"
      title={t(actions.canDecide ? "title" : "undecided")}
      subtitle={actions.canDecide && proposals.length > 0 && t("subtitle")}
      addition={total > 0 && <Badge size="small" variant="orin" text={t("count", { number: total })} />}
      data-walkthrough="em-today-queue"
    >
      {proposals.length ? <ProposalList proposals={proposals} {...actions} /> : <NothingToDecide />}
      {more > 0 && (
        <div className="tw:mt-4 tw:flex tw:flex-wrap tw:items-center tw:gap-3 tw:border-t tw:border-line tw:pt-4">
          <span className="tw:text-sm tw:text-ink-soft">{t("more", { count: more })}</span>
          <Button variant="tertiary" size="sm" onClick={onSeeAll}>
            {t("seeAll", { number: total })}
          </Button>
        </div>
      )}
    </Card>
  );
}

/**
 * Takes no props, so it can stand in for any empty list of proposals.
 */
export function NothingToDecide() {
  const { t } = useTranslation("eventOps", { keyPrefix: "queue.empty" });
  return <EmptyState iconName="tick-circle" title={t("title")} description={t("description")} />;
}
