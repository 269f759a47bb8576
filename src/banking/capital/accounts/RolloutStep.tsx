/*
 * Lists the brands of one rollout and moves them one at a time. The server's item states and the
 * ids noted in `openRollouts` together decide what counts as moved. A move whose creation is still
 * pending sends the user to the reconcile step, and coming back mounts this view anew with a fresh
 * read. Once no item is left to move, the rollout is removed from `openRollouts`.
 */
import { useQuery } from "@tanstack/react-query";
import { useEffect, useState } from "react";
import { useTranslation } from "react-i18next";
import { failureCode } from "@/kernel/api/failures";
import { claimFailure } from "@/kernel/form/untold-failures";
import { Button } from "@/kit/actions/Button";
import { Badge } from "@/kit/badges/Badge";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { RecordList, RecordRow } from "@/kit/display/RecordList";
import { LoadState } from "@/kit/status/LoadState";
import { useBankingWrite } from "../../useBankingWrite";
import type { RolloutItem } from "../capital-records";
import { openRollouts } from "../capital-recovery";
import { CapitalProviderService, rolloutQuery } from "../provider-service";
import type { AccountSteps } from "./useAccountSteps";

interface Props {
  steps: AccountSteps;
  rolloutId: number;
  onClose: () => void;
}

export function RolloutStep({ steps, rolloutId, onClose }: Props) {
  const { t } = useTranslation("banking");
  const rollout = useQuery({ ...rolloutQuery(steps.brandId, rolloutId), refetchOnMount: "always" });
  const move = useBankingWrite({
    brandId: steps.brandId,
    platformAccountId: steps.platformAccountId,
    write: (item: RolloutItem, { headers }) =>
      CapitalProviderService.continueRolloutItem(rolloutId, item.id, item.brandId, headers),
    failure: t("capitalProviderAccounts.rolloutContinueError"),
  });
  // Read once at mount, so moves noted earlier, such as one just reconciled, count even where the
  // server gives no state.
  const [movedIds, setMovedIds] = useState(() => openRollouts.movedItemIds(rolloutId));
  // A state from the server wins; the noted ids serve only items without one. Item 5 with state
  // "completed" is moved, with another state it is not even if 5 is noted, and with no state it is
  // moved because 5 is noted.
  const isMoved = ({ id, state }: RolloutItem) => (state ? state === "completed" : movedIds.includes(id));
  // False until data arrives, so the entry is not removed early. An empty list of items counts as
  // done, since `every` holds for it.
  const isDone = !!rollout.data?.items.every(isMoved);
  useEffect(() => {
    if (isDone) openRollouts.remove(rolloutId);
  }, [isDone, rolloutId]);

  const nameOf = (item: RolloutItem) =>
    item.brandName || t("capitalProviderAccounts.brandFallback", { id: item.brandId });

  // A failed move is not thrown on to the caller. Just the pending-creation code opens the
  // reconcile step; after another failure the item keeps its button for a new try.
  async function carryOn(item: RolloutItem): Promise<void> {
    try {
      await move(item);
      openRollouts.addMoved(rolloutId, item.id);
      setMovedIds((ids) => [...ids, item.id]);
    } catch (failure) {
      if (failureCode(failure) !== "capital_materialization_creation_pending") return;
      claimFailure(failure);
      const ofItem = { itemId: item.id, itemBrandId: item.brandId, itemBrandName: nameOf(item) };
      // The name is stored along, because the reconcile step gets no item to look it up from; the
      // empty id is for the user to fill in.
      const pending = { kind: "rollout" as const, rolloutId, ...ofItem, beneficiaryId: "" };
      // Kept before the step changes, so an interrupted reconciliation can be resumed and a failed
      // write of the record is already known to the next step.
      steps.keep(pending);
      steps.go({ view: "reconcile", pending });
    }
  }

  // Closing is blocked while a move runs, both by the button and by the dialog's own close.
  return (
    <BaseModal
      isOpen
      title={t("capitalProviderAccounts.rolloutTitle")}
      onClose={() => move.isPending || onClose()}
      actions={
        <Button variant="tertiary" disabled={move.isPending} onClick={onClose}>
          {t("common.buttonClose")}
        </Button>
      }
    >
      <LoadState of={rollout}>
        {({ items }) => (
          <div className="tw:flex tw:flex-col tw:gap-4">
            <output>{t(`capitalProviderAccounts.${isDone ? "rolloutDone" : "rolloutIntro"}`)}</output>
            <RecordList isFramed>
              {items.map((item) => (
                <RecordRow key={item.id} title={nameOf(item)}>
                  {isMoved(item) ? (
                    <Badge variant="success" text={t("capitalProviderAccounts.moved")} />
                  ) : (
                    <Button
                      variant="tertiary"
                      size="xs"
                      data-confirms
                      aria-label={t("capitalProviderAccounts.moveBrand", { brand: nameOf(item) })}
                      disabled={move.isPending}
                      isLoading={move.pendingInput?.id === item.id}
                      onClick={() => void carryOn(item)}
                    >
                      {t("capitalProviderAccounts.move")}
                    </Button>
                  )}
                </RecordRow>
              ))}
            </RecordList>
          </div>
        )}
      </LoadState>
    </BaseModal>
  );
}
