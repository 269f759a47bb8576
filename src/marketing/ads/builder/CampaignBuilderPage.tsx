/*
 * Shows the builder for an ads campaign as a form of five steps, for a new campaign or a saved
 * draft. The page fetches the draft named in the address and hands it to `Wizard`, which turns it
 * into form values once and from then on lives on those values. Each submit runs the check of the
 * open step and then the hook's `submit`, which saves and moves on. The address holds the step,
 * while one form around all steps holds the values, so going back and forth loses nothing.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Navigate, useSearchParams } from "react-router";
import { parse } from "@/kernel/api/record";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { Form, FormFailure, SubmitButton } from "@/kernel/form/Form";
import { Button } from "@/kit/actions/Button";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { LoadState } from "@/kit/status/LoadState";
import { WizardStepper } from "@/kit/tabs/WizardStepper";
import { adsBuilderWalkthrough } from "@/kit/walkthrough/definitions/marketing";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { AdsCampaign } from "../ads-records";
import { campaignQuery, campaignsAddress, useAdNetworks } from "../ads-service";
import { ADS_CAMPAIGN_WIZARD_STEPS, problemOf, valuesOf, type CampaignWizardValues } from "../campaign-values";
import { BudgetStep, CreativeStep, GoalStep, NetworksStep, ReviewStep } from "./steps";
import { useCampaignWizard } from "./useCampaignWizard";

export function CampaignBuilderPage() {
  const { t } = useTranslation("ads");
  const brand = useOpenBrand();
  // Read once, on mount. The first save of a new campaign puts its id into the address; if that
  // were followed here, the page would switch to the loading branch and mount a second `Wizard`,
  // dropping the running one.
  const [draftId] = useState(useSearchParams()[0].get("draft"));
  // Without an id the query stays off, and the empty string only fills its key. With one it is
  // fetched on every mount, which `isFetchedAfterMount` below relies on to tell a fresh answer
  // from a cached one.
  const draft = useQuery({ ...campaignQuery(brand.id, draftId ?? ""), enabled: !!draftId, refetchOnMount: "always" });
  useWalkthrough(adsBuilderWalkthrough, { enabled: !draftId || !!draft.data });
  return (
    <DashboardSectionShell
      title={t("builder.title")}
      subtitle={t("builder.subtitle")}
      back={{ to: campaignsAddress(brand.id), label: t("campaigns.title") }}
      width="focused"
      walkthroughId="ads-builder-intro"
    >
      {draftId ? (
        // Each step saves all values, so it mustn't start from an older copy.
        <LoadState of={{ ...draft, data: draft.isFetchedAfterMount ? draft.data : undefined }}>
          {(campaign) => <Wizard draft={campaign} />}
        </LoadState>
      ) : (
        <Wizard />
      )}
    </DashboardSectionShell>
  );
}

function Wizard(props: { draft?: AdsCampaign }) {
  const { t } = useTranslation("ads");
  const brand = useOpenBrand();
  // Kept as it was on mount. Saving refreshes the campaign queries, and a later answer with the
  // status "scheduled" would otherwise set off the redirect below while `submit` is still
  // finishing.
  const [draft] = useState(props.draft);
  const networks = useAdNetworks(brand.id);
  const { step, stepIndex, goToStep, nameOf, submit, campaignId } = useCampaignWizard(brand.id, draft?.id ?? null);
  if (draft && draft.status !== "draft") return <Navigate replace to={`${campaignsAddress(brand.id)}/${draft.id}`} />;

  // `||` also replaces an empty currency with USD. `valuesOf` needs a whole record, so the few
  // known fields go through `parse` first.
  const blank = { id: "new", currency: brand.currency || "USD", suppressPurchasers: true };
  const saved = valuesOf(draft ?? parse(AdsCampaign, blank));
  // A name that was made from the event and the objective goes on following them.
  const name = saved.name === nameOf({ ...saved, name: "" }) ? "" : saved.name;
  // At most one problem is reported at a time, under the name of its field. While the networks are
  // still loading, their descriptors are undefined, so no floor is known and the budget check
  // can't fail on one.
  function validate(values: CampaignWizardValues) {
    const problem = problemOf(step, values, networks.data);
    return problem && { [problem.field]: t(problem.key) };
  }

  return (
    <Form
      initialValues={{ ...saved, name }}
      draftPlace={campaignId && `ads-campaign/${campaignId}`}
      // A draft is its author's.
      now={false}
      validate={validate}
      onSubmit={submit}
    >
      {({ values, isDirty, isSubmitting }) => (
        <>
          <div data-walkthrough="ads-builder-stepper">
            <WizardStepper
              ariaLabel={t("builder.stepsAria")}
              steps={ADS_CAMPAIGN_WIZARD_STEPS.map((id) => ({ id, label: t(`builder.steps.${id}`) }))}
              activeIndex={stepIndex}
              onStepSelect={goToStep}
              isCompactOnPhones
            />
          </div>
          <Card title={t(`builder.questions.${step}`)} contentClassName="tw:flex tw:flex-col tw:gap-4">
            {step === "goal" && <GoalStep />}
            {step === "networks" && <NetworksStep />}
            {step === "budget" && <BudgetStep />}
            {step === "creative" && <CreativeStep />}
            {step === "review" && <ReviewStep name={nameOf(values)} />}
          </Card>
          <FormFailure />
          <div className="tw:flex tw:flex-wrap tw:justify-end tw:gap-2">
            {stepIndex > 0 && (
              <Button variant="tertiary" fitContent disabled={isSubmitting} onClick={() => goToStep(stepIndex - 1)}>
                {t("builder.back")}
              </Button>
            )}
            <SubmitButton>{t(step === "review" ? "builder.schedule" : "builder.continue")}</SubmitButton>
          </div>
          {isDirty && <RouteLeavingGuard routerWillLeave={() => isSubmitting} />}
        </>
      )}
    </Form>
  );
}
