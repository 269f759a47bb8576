/*
 * Steers the wizard: it finds the open step in the address, saves the form on each submit and
 * moves to the next step or, from the review, schedules the campaign. Every step saves the whole
 * input as a draft first, so later writes have an id to work on. That id lives in a ref shared by
 * the writes and the navigation. The weights aren't part of the input and go out through a
 * separate action.
 */
import { useRef } from "react";
import { useTranslation } from "react-i18next";
import { useSearchParams } from "react-router";
import { useGoOn, useIsHere } from "@/kernel/lists/useGoOn";
import { useWrite } from "@/kernel/form/useWrite";
import { showToast } from "@/kit/popups/toast";
import type { AdsCampaign } from "../ads-records";
import { actOnCampaign, campaignAddress, campaignReads, saveCampaign, type AdsCampaignInput } from "../ads-service";
import { splitOf, weightsFor } from "../budget";
import { ADS_CAMPAIGN_WIZARD_STEPS as STEPS, inputOf, type CampaignWizardValues } from "../campaign-values";
import { useResultToast } from "../useResultToast";

/** The draft's id and the step are in the address, so that a reload or a bookmark leads back to both. */
export function useCampaignWizard(brandId: string, draftId: string | null) {
  const { t } = useTranslation("ads");
  const goOn = useGoOn();
  const isHere = useIsHere();
  const tellResults = useResultToast();
  const [query, setQuery] = useSearchParams();
  // A ref and not state, because one run of `submit` writes several times: the id that the first
  // save returns has to be there for the next call without waiting for a render.
  const campaignId = useRef(draftId);
  const isSplitUnsettled = useRef(false);
  // Without a draft in the address, or with an unknown step name, the wizard opens at "goal".
  const step = (query.has("draft") && STEPS.find((name) => name === query.get("step"))) || "goal";
  const stepIndex = STEPS.indexOf(step);

  // Does nothing once the user has left the page, so a save that ends late can't pull them back.
  // The index is clamped: -1 leads to the first step, 5 to the last.
  function goToStep(index: number): void {
    if (!isHere()) return;
    const name = STEPS[Math.min(Math.max(index, 0), STEPS.length - 1)]!;
    setQuery({ draft: campaignId.current ?? "", step: name }, { replace: true });
  }

  const persist = useWrite({
    write: (input: AdsCampaignInput, attempt) => saveCampaign(brandId, campaignId.current, input, attempt),
    onSuccess: ({ id }) => (campaignId.current = id),
    refreshes: campaignReads(brandId),
    failure: t("builder.saveFailed"),
  });
  const changeSplit = useWrite({
    write: (weights: Record<string, number>, attempt) =>
      actOnCampaign(brandId, campaignId.current!, "budget", attempt, { weights }),
    refreshes: campaignReads(brandId),
    failure: t("budget.updateFailed"),
  });

  /** Only a split that the platform doesn't hold yet is sent, or one that a network refused last time. */
  async function sendWeights(saved: AdsCampaign, { networks, weights }: CampaignWizardValues) {
    // Both sides are normalized before they are compared, so a missing weight equals a held 1, and
    // 2.4 equals 2, and neither causes a write.
    const [wanted, held] = [weightsFor(networks, weights), weightsFor(networks, splitOf(saved).weights)];
    if (!isSplitUnsettled.current && networks.every((network) => wanted[network] === held[network])) return;
    isSplitUnsettled.current = !tellResults(await changeSplit(wanted), "budget.updatePartial");
  }

  const nameOf = ({ name, eventName, objective }: CampaignWizardValues) =>
    name.trim() || t("builder.usualName", { event: eventName, objective: t(`objectives.${objective}`) });

  // The order matters: the draft is saved first, because the split acts on a saved campaign, and
  // the status turns to "scheduled" last, after the weights were sent. A write that rejects ends
  // the run before the next one starts.
  async function submit(values: CampaignWizardValues): Promise<void> {
    const input = { ...inputOf(values), name: nameOf(values) };
    const saved = await persist({ ...input, status: "draft" });
    if (step === "budget" || step === "review") await sendWeights(saved, values);
    if (step !== "review") return goToStep(stepIndex + 1);
    const scheduled = await persist({ ...input, status: "scheduled" });
    showToast(t("builder.scheduled"));
    await goOn(campaignAddress(brandId, scheduled), { replace: true });
  }

  return { step, stepIndex, goToStep, nameOf, submit, campaignId: query.get("draft") };
}
