/*
 * Edits a campaign's settings in one form and offers to delete the campaign below it. `valuesOf`
 * turns the campaign into form values, `validate` checks them, and on submit `inputOfChanges`
 * turns the values and the set of changes into the input for `saveCampaign`. The status decides
 * which fields appear and whether deleting is possible.
 */
import { useTranslation } from "react-i18next";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { apiClient } from "@/kernel/api/api-client";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { Form } from "@/kernel/form/Form";
import { SaveBar } from "@/kernel/form/SaveBar";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { CheckboxField, TextAreaField } from "@/kit/form/fields";
import { TextField } from "@/kit/form/TextField";
import { Card } from "@/kit/layout/Card";
import type { AdsCampaign } from "../ads-records";
import { adsPath, campaignReads, campaignsAddress, saveCampaign, useAdNetworks, useNetworkLabel } from "../ads-service";
import type { AdsCampaignInput } from "../ads-service";
import { BudgetSplitView } from "../BudgetSplitView";
import { BudgetFields, DestinationFields } from "../campaign-fields";
import { inputOfChanges, problemOf, splitOfValues, valuesOf, type CampaignWizardValues } from "../campaign-values";

export function CampaignSettings({ campaign }: { campaign: AdsCampaign }) {
  const { t } = useTranslation("ads");
  const goOn = useGoOn();
  const brandId = useOpenBrand().id;
  const networks = useAdNetworks(brandId);
  const getNetworkLabel = useNetworkLabel(brandId);
  const { id, name, status, deployments } = campaign;
  // Everything past "draft" and "scheduled" counts as launched, "paused" included. `BudgetFields`
  // is told so.
  const isLaunched = status !== "draft" && status !== "scheduled";
  // When a campaign is over only its name and notes remain editable; budget, destination and
  // purchaser suppression disappear from the form.
  const isOver = status === "completed" || status === "archived";
  // One active deployment is enough: a campaign that is "paused" while one of its networks is
  // still "active" can't be deleted. The button is then disabled and the subtitle asks to pause
  // first.
  const maySpend = status === "active" || deployments.some((deployment) => deployment.status === "active");

  // The input carries `expectedVersion` from the form's own values, not from the `campaign` prop,
  // which a refetch may have replaced while the user was typing. A null version is sent as
  // undefined.
  const save = useWrite({
    write: (input: AdsCampaignInput, attempt) => saveCampaign(brandId, id, input, attempt),
    refreshes: campaignReads(brandId),
    success: t("settings.saved"),
    failure: t("builder.saveFailed"),
  });
  const remove = useWrite({
    write: (_: void, attempt) => apiClient.delete(adsPath(brandId, `campaigns/${id}`), attempt),
    confirm: {
      title: t("deleteFlow.title"),
      message: t("deleteFlow.message", { name }),
      confirmLabel: t("deleteFlow.delete"),
      tone: "danger",
    },
    // Replaces the history entry, so that Back doesn't lead to the page of the deleted campaign.
    onSuccess: () => goOn(campaignsAddress(brandId), { replace: true }),
    refreshes: campaignReads(brandId),
    success: t("deleteFlow.deleted"),
  });

  // Reports one problem at a time, keyed by the field it belongs to, or undefined when there is
  // none.
  function validate(values: CampaignWizardValues) {
    // The budget comes first, and the creative is checked only if the budget is fine. A campaign
    // that is over skips the budget check, because its fields aren't there to correct.
    const problem = (!isOver && problemOf("budget", values, networks.data)) || problemOf("creative", values);
    return problem && { [problem.field]: t(problem.key) };
  }

  return (
    <div className="tw:flex tw:max-w-3xl tw:flex-col tw:gap-4">
      <Form
        initialValues={valuesOf(campaign)}
        draftPlace={`campaign/${id}`}
        validate={validate}
        onSubmit={(values, { changes }) =>
          save({ ...inputOfChanges(values, changes), expectedVersion: values.version ?? undefined })
        }
      >
        {({ values }) => (
          <>
            <Card title={t("settings.title")} contentClassName="tw:flex tw:flex-col tw:gap-4">
              <TextField name="name" label={t("builder.name")} maxLength={120} required />
              {!isOver && (
                <>
                  <BudgetFields isLaunched={isLaunched} />
                  {problemOf("budget", values, networks.data)?.key === "builder.fixFloors" && (
                    <BudgetSplitView split={splitOfValues(values, networks.data)} getNetworkLabel={getNetworkLabel} />
                  )}
                  <DestinationFields />
                  <CheckboxField name="suppressPurchasers" label={t("builder.suppressPurchasers")} />
                </>
              )}
              <TextAreaField name="notes" label={t("settings.notes")} hint={t("settings.notesHint")} />
            </Card>
            <SaveBar />
          </>
        )}
      </Form>
      <Card title={t("deleteFlow.delete")} subtitle={t(maySpend ? "deleteFlow.pauseFirst" : "deleteFlow.hint")}>
        <Button variant="secondary" fitContent disabled={maySpend} onClick={() => remove.start()}>
          {t("deleteFlow.delete")}
        </Button>
      </Card>
      {remove.dialog}
    </div>
  );
}
