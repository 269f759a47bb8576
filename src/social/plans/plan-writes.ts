/*
 * Hooks that write to a content plan: three add, change and delete its ideas, and one saves the
 * plan's own fields. Each wraps a request in `useWrite` and names the paths to refresh. The idea
 * hooks also put the server's answer into the cached plan through `patchPlan`. A refused change or
 * deletion of an idea first passes through `useLatestIdea`, which turns "not found" and "conflict"
 * into an `IdeaTaken` and lets other failures through. What follows a success is held back once
 * the component has unmounted, while failure texts aren't tied to that.
 */
import { useEffect, useRef } from "react";
import { useTranslation } from "react-i18next";
import { ShownFailure } from "@/kernel/api/failures";
import { isConflictError, isNotFoundError } from "@/kernel/api/http-errors";
import { refresh } from "@/kernel/cache/refresh";
import { useWrite } from "@/kernel/form/useWrite";
import type { ConfirmRequest } from "@/kit/dialogs/useConfirm";
import { changeAtOnce } from "../change-at-once";
import {
  ContentPlansService,
  planPath,
  plansPath,
  type ContentPlan,
  type ContentPlanChange,
  type ContentPlanItem,
  type ContentPlanItemInput,
} from "./content-plan";
import { discardMissing, patchPlan, withIdea, withoutIdea, type PlanAddress } from "./plan-cache";

/** Whoever has gone on to another plan hears no more of this one, but for what failed. */
function useIsHere() {
  const isHere = useRef(false);
  // Set to true here and not just at the start, because React may run the cleanup and then the
  // effect again on the same component, as Strict Mode does; the flag would otherwise stay false.
  // With no dependencies it falls on unmounting, not on a change of plan alone.
  useEffect(() => {
    isHere.current = true;
    return () => void (isHere.current = false);
  }, []);
  // A function and not a value, so that it is read when the answer arrives and not when the hook
  // rendered.
  return () => isHere.current;
}

/** Somebody else has changed or deleted the idea first. */
export class IdeaTaken extends ShownFailure {
  constructor(
    message: string,
    /** As it is now; null where it is gone. */
    readonly latest: ContentPlanItem | null,
  ) {
    super(message);
  }
}

/** Shows what there is of an idea by now, where a write of it was refused for that. */
function useLatestIdea(plan: PlanAddress) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "plan" });
  // Never returns: every path throws, so a `.catch` that ends in it leaves the type of the answer
  // as it was.
  return async function settle(failure: unknown, itemId: number): Promise<never> {
    function gone(): IdeaTaken {
      discardMissing(plan, itemId);
      return new IdeaTaken(t("ideaUnavailable"), null);
    }
    if (!isNotFoundError(failure) && !isConflictError(failure)) throw failure;
    // Not awaited, so the user needn't wait for the whole plan to learn why the write was refused.
    void refresh({ path: planPath(plan.brandId, plan.planId) });
    if (isNotFoundError(failure)) throw gone();
    // Only a conflict gets this far. The idea can still be deleted between the refusal and this
    // read, so a "not found" here counts as gone too; any other failure is shown as such and keeps
    // its cause.
    const latest = await ContentPlansService.getItem(plan.brandId, plan.planId, itemId).catch((again: unknown) => {
      throw isNotFoundError(again) ? gone() : new ShownFailure(t("latestIdeaFailed"), { cause: again });
    });
    // Reading one idea tells nothing of the plan's total, the idea's position or the plan's
    // revision, hence the nulls.
    patchPlan(plan, (page) => withIdea(page, { item: latest, total: null, position: null, planRevision: null }));
    throw new IdeaTaken(t("updateConflict"), latest);
  };
}

/**
 * The plan itself and the brand's list of plans are both refreshed, whichever write it was.
 */
const changes = ({ brandId, planId }: PlanAddress) => ({ path: [planPath(brandId, planId), plansPath(brandId)] });

export function usePlanItemCreate(plan: PlanAddress) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "plan" });
  const isHere = useIsHere();
  return useWrite({
    async write(input: ContentPlanItemInput, attempt) {
      const answer = await ContentPlansService.createItem(plan.brandId, plan.planId, input, attempt);
      // The last argument is passed for a new idea only; the update below leaves it out.
      patchPlan(plan, (page) => withIdea(page, answer, true));
      return answer;
    },
    refreshes: changes(plan),
    success: () => (isHere() ? t("ideaAdded") : undefined),
    failure: t("updateFailed"),
  });
}

interface IdeaChange {
  /**
   * Gives the id and the lock version that the change is based on; the new values come from
   * `input`.
   */
  item: ContentPlanItem;
  input: ContentPlanItemInput;
}

/** A refusal for somebody else's change or deletion is an `IdeaTaken`. */
export function usePlanItemUpdate(plan: PlanAddress, success: string) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "plan" });
  const isHere = useIsHere();
  const settle = useLatestIdea(plan);
  return useWrite({
    async write({ item: { id, lockVersion }, input }: IdeaChange, attempt) {
      // The version stands last, so the item's own wins over one in the input. It is what lets the
      // server refuse an edit of an outdated idea.
      const sent = { ...input, lockVersion };
      const answer = await ContentPlansService.updateItem(plan.brandId, plan.planId, id, sent, attempt).catch(
        (failure: unknown) => settle(failure, id),
      );
      patchPlan(plan, (page) => withIdea(page, answer));
      return answer;
    },
    refreshes: changes(plan),
    success: () => (isHere() ? success : undefined),
    failure: t("updateFailed"),
  });
}

/** As with `usePlanItemUpdate`, a refusal may be an `IdeaTaken`. */
export function usePlanItemDelete(plan: PlanAddress) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "plan" });
  const isHere = useIsHere();
  const settle = useLatestIdea(plan);
  return useWrite({
    async write({ id, lockVersion }: ContentPlanItem, attempt) {
      const answer = await ContentPlansService.deleteItem(
        plan.brandId,
        plan.planId,
        { id, lockVersion },
        attempt,
      ).catch((failure: unknown) => settle(failure, id));
      // Uses the id from the call, as the row to take out is known without the answer.
      patchPlan(plan, (page) => withoutIdea(page, id, answer));
    },
    refreshes: changes(plan),
    success: () => (isHere() ? t("ideaDeleted") : undefined),
    failure: t("deleteFailed"),
  });
}

interface PlanUpdateNews {
  confirm?: ConfirmRequest;
  /**
   * Said for every refusal but a 409, which has its own text.
   */
  failure: string;
  onSaved: () => void;
}

/** Saves the plan's own fields. */
export function usePlanUpdate({ brandId, planId }: PlanAddress, { confirm, failure, onSaved }: PlanUpdateNews) {
  const { t } = useTranslation("socialPublish", { keyPrefix: "plan" });
  const isHere = useIsHere();
  return useWrite({
    write: (plan: ContentPlanChange, attempt) =>
      changeAtOnce<ContentPlan, ContentPlan>(
        {
          path: plansPath(brandId),
          id: plan.id,
          // Only the status changes in the listed row ahead of the answer; the other fields wait
          // for the refresh.
          change: (row) => ({ ...row, status: plan.status }),
          // Tells whether the changed row still fits a filtered list: under the filter "archived"
          // a plan set to "draft" no longer does, and without a status filter each row does.
          belongs: (row, filters) => !filters.status || filters.status === row.status,
        },
        () => ContentPlansService.update(brandId, planId, plan, attempt),
      ),
    confirm,
    refreshes: changes({ brandId, planId }),
    failure: { 409: t("updateConflict"), otherwise: failure },
    // `onSaved` acts on the caller's screen, so it isn't called once that screen has gone.
    onSuccess: () => isHere() && onSaved(),
  });
}
