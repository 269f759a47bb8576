/*
 * Lists an event's batches as cards, each with a line on its progress or date and a badge for its
 * state, and hands the id of an opened card to the parent. The list is polled while some batch is
 * still running, so the cards move on by themselves. Line and badge are both derived from the
 * batch with the shared helpers that the results dialog uses too.
 */
import { useState } from "react";
import { usePolledQuery } from "@/kernel/cache/usePolledQuery";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { RowCard } from "@/kit/layout/RowCard";
import { SectionTitle } from "@/kit/layout/SectionTitle";
import { BATCH_PATIENCE, batchesQuery, doneCount, isWorking, needsALook, type ContractBatch } from "./contract-batches";
import { useBatchLabels } from "./useBatchLabels";

/**
 * How many cards show before the list is expanded. The button appears only beyond this number:
 * with 2 batches there is none, with 3 it offers to show all 3.
 */
const SHOWN = 2;

/** The contracts that were sent together, the latest first. */
export function ContractBatchStrip({ eventId, onOpen }: { eventId: string; onOpen: (batchId: string) => void }) {
  const { t, when } = useBatchLabels();
  const { data: batches = [] } = usePolledQuery(batchesQuery(eventId), {
    // One running batch is enough to keep the whole list polling.
    isBusy: (rows) => rows.some(isWorking),
    limit: BATCH_PATIENCE,
  });
  const [showsAll, setShowsAll] = useState(false);
  // Covers both an event without batches and a list that hasn't loaded, as the data defaults to an
  // empty array. It has to stay below the hooks, which must run on every render.
  if (!batches.length) return null;

  function lineOf(batch: ContractBatch): string {
    if (isWorking(batch)) return t("results.working", { done: doneCount(batch), total: batch.recipientCount });
    return t(batch.send ? "strip.sentOn" : "strip.draftedOn", { when: when(batch.createdAt) });
  }
  return (
    <section aria-label={t("strip.title")} className="tw:flex tw:flex-col tw:gap-2">
      <SectionTitle level={2} title={t("strip.title")} className="tw:text-base" />
      {batches.slice(0, showsAll ? undefined : SHOWN).map((batch) => (
        <RowCard
          key={batch.id}
          title={t("strip.row", {
            count: batch.recipientCount,
            who: t(`sources.${batch.sourceKind}`),
            template: batch.templateName,
          })}
          badge={<ContractBatchBadge batch={batch} />}
          onOpen={() => onOpen(batch.id)}
        >
          {lineOf(batch)}
        </RowCard>
      ))}
      {batches.length > SHOWN && (
        <Button variant="tertiary" size="sm" fitContent onClick={() => setShowsAll(!showsAll)}>
          {showsAll ? t("strip.showFewer") : t("strip.showAll", { count: batches.length })}
        </Button>
      )}
    </section>
  );
}

/**
 * The order of the checks matters. A batch that never started is neither working nor, without
 * failed items, in need of a look, so without the first check it would be shown as finished.
 */
function ContractBatchBadge({ batch }: { batch: ContractBatch }) {
  const { t } = useBatchLabels();
  if (batch.status === "not_started")
    return <Badge size="small" variant="danger" text={t("batchStatus.not_started")} />;
  if (isWorking(batch)) return <Badge size="small" variant="pending" text={t("batchStatus.working")} />;
  return needsALook(batch) ? (
    <Badge size="small" variant="pending" text={t("batchStatus.needsALook")} />
  ) : (
    <Badge size="small" variant="success" text={t("batchStatus.finished")} />
  );
}
