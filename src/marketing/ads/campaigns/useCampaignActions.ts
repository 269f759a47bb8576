/*
 * Bundles the writes a campaign's page can start: deploy, pause, resume, attaching a creative and
 * changing the budget split. Each success stores its outcomes in `last` and tells them in a toast,
 * while `refreshes` names the campaign reads to load again. `last` is filtered against the current
 * campaign on each render, so results that the refreshed deployments have overtaken drop out.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { failureMessage, failureStatus } from "@/kernel/api/failures";
import { useWrite, type Attempt } from "@/kernel/form/useWrite";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { showToast } from "@/kit/popups/toast";
import type { AdDeploymentResult, AdsCampaign } from "../ads-records";
import { actOnCampaign, campaignReads, runCampaign, useAdNetworks, type LifecycleAction } from "../ads-service";
import { budgetProblemOf, splitOf } from "../budget";
import { useResultToast } from "../useResultToast";
import type { CampaignActionOutcome } from "./ActionResultList";

export function useCampaignActions(brandId: string, campaign: AdsCampaign) {
  const { t } = useTranslation("ads");
  const goOn = useGoOn();
  const split = splitOf(campaign, useAdNetworks(brandId).data);
  const tellResults = useResultToast();
  // Kept as it came; only the returned copy is filtered. A good outcome that said "queued" stays
  // while its deployment is "queued" or "deploying" and goes once that is "active". Failed
  // outcomes stay until the next action.
  const [last, setLast] = useState<CampaignActionOutcome>();
  const refreshes = campaignReads(brandId);

  // A hook, so it may only be called unconditionally and in a fixed order, as `lifecycle` does.
  function useLifecycle(action: LifecycleAction) {
    return useWrite({
      // The write ignores `showNoop`; it is the input only so that `onSuccess` gets it back.
      write: (_showNoop: boolean, attempt) => runCampaign(brandId, campaign, action, attempt),
      refreshes,
      onSuccess(outcomes, showNoop) {
        setLast({ kind: action === "deploy" ? "launch" : action, outcomes, showNoop });
        tellResults(outcomes, `lifecycle.${action}Partial`, `lifecycle.${action}Done`);
        // After a launch the networks tab has the news. Replacing the entry keeps Back from
        // stopping at the previous tab.
        if (action === "deploy") void goOn({ search: "?tab=networks" }, { replace: true });
      },
      failure(failure) {
        const status = failureStatus(failure);
        // Gone or in conflict: either way the page shows a campaign that is no longer so.
        if (status === 404 || status === 409) return t("errors.changedElsewhere");
        return failureMessage(failure, t(`lifecycle.${action}Failed`));
      },
    });
  }
  const lifecycle = { deploy: useLifecycle("deploy"), pause: useLifecycle("pause"), resume: useLifecycle("resume") };

  /** After one network's retry the user wants to know of all: `showNoop`. */
  function run(action: LifecycleAction, showNoop = false): void {
    // Only a deploy is held back by a budget problem, so pausing stays possible whatever the
    // split.
    const problem = action === "deploy" && budgetProblemOf(split);
    if (problem) showToast(t(`builder.${problem[1]}`), "error");
    else lifecycle[action].start(showNoop);
  }

  // What both writes with a body share. `kind` picks the server action and also labels the result.
  const change = (kind: "creative" | "budget", partialKey: string, doneKey: string) => ({
    write: (body: object, attempt: Attempt) => actOnCampaign(brandId, campaign.id, kind, attempt, body),
    refreshes,
    onSuccess(outcomes: AdDeploymentResult[]) {
      setLast({ kind, outcomes });
      tellResults(outcomes, partialKey, doneKey);
    },
  });
  const attach = useWrite({
    ...change("creative", "deployments.creativeAttachedPartial", "deployments.creativeAttached"),
    failure: t("deployments.attachFailed"),
  });
  const changeSplit = useWrite({
    ...change("budget", "budget.updatePartial", "budget.updated"),
    failure: t("budget.updateFailed"),
  });

  // "Launching" is old news once the network's card says how it went.
  const isCurrent = ({ network, ok, status }: AdDeploymentResult) =>
    !ok ||
    status !== "queued" ||
    campaign.deployments.some((each) => each.network === network && ["queued", "deploying"].includes(each.status));
  // One pending write blocks the others' buttons too.
  const busy = [...Object.values(lifecycle), attach, changeSplit].some(({ isPending }) => isPending);
  return {
    split,
    run,
    attach,
    changeSplit,
    busy,
    last: last && { ...last, outcomes: last.outcomes.filter(isCurrent) },
  };
}

export type CampaignActions = ReturnType<typeof useCampaignActions>;
