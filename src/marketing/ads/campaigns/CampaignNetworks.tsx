/*
 * Shows what each ad network does with a campaign: a card per deployment, the current budget
 * split, and two dialogs, one to change the split and one to attach a creative. The cards only
 * report clicks; every write goes through the `actions` object handed in by the parent, whose
 * `busy` disables the buttons here. A campaign without deployments gets an empty state instead.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { queryClient } from "@/kernel/cache/query-client";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { EmptyState } from "@/kit/status/EmptyState";
import { summarizeDeploymentResults, type AdsCampaign } from "../ads-records";
import { campaignQuery, useNetworkLabel } from "../ads-service";
import { hasBudgetBelowFloor, splitOf, weightsFor } from "../budget";
import { BudgetSplitFields, BudgetSplitView } from "../BudgetSplitView";
import { CreativeField } from "../CreativeField";
import { DeploymentCard } from "./DeploymentCard";
import type { CampaignActions } from "./useCampaignActions";

export function CampaignNetworks({ campaign, actions }: { campaign: AdsCampaign; actions: CampaignActions }) {
  const { t } = useTranslation("ads");
  const brandId = useOpenBrand().id;
  const getNetworkLabel = useNetworkLabel(brandId);
  const [isSplitting, setSplitting] = useState(false);
  // The network whose card asked for a creative. It is both the open flag of the attach dialog and
  // the `network` sent with the creative, so closing the dialog has to reset it to undefined.
  const [lacksCreative, setLacksCreative] = useState<string>();
  const { split, busy, run, attach, changeSplit } = actions;
  const { deployments, status, eventId, objective, destinationUrl } = campaign;
  // Has to stay below the hooks: they must run in the same order on every render, also when the
  // first deployment appears.
  if (!deployments.length)
    return <EmptyState iconName="link" title={t("deployments.none")} description={t("deployments.noneHint")} />;

  // Gives the split dialog the weights as the server has them now. With `staleTime: 0` a cached
  // campaign isn't good enough, however recently it was loaded.
  async function splitNow() {
    const now = await queryClient.fetchQuery({ ...campaignQuery(brandId, campaign.id), staleTime: 0 });
    return { weights: splitOf(now).weights };
  }

  // One network has nothing to share its budget with, and a completed or archived campaign keeps
  // the split it has. An active campaign with two deployments may be split again.
  const maySplit = deployments.length > 1 && status !== "completed" && status !== "archived";
  return (
    <div className="tw:flex tw:flex-col tw:gap-4">
      <div className="tw:grid tw:grid-cols-1 tw:gap-4 tw:md:grid-cols-2 tw:xl:grid-cols-3">
        {deployments.map((deployment) => (
          <DeploymentCard
            key={deployment.network}
            {...{ campaign, deployment, getNetworkLabel, busy }}
            onAttachCreative={() => setLacksCreative(deployment.network)}
            onRetryLaunch={() => run("deploy", true)}
            onRetryStop={() => run("pause", true)}
          />
        ))}
      </div>
      <Card
        title={t("budget.splitAria")}
        rightAction={
          maySplit && (
            <Button variant="tertiary" disabled={busy} onClick={() => setSplitting(true)}>
              {t("budget.advancedSplit")}
            </Button>
          )
        }
      >
        <BudgetSplitView split={split} getNetworkLabel={getNetworkLabel} />
      </Card>
      <FormDialog
        isOpen={isSplitting}
        title={t("budget.splitAria")}
        initialValues={{ weights: split.weights }}
        now={splitNow}
        undivided={[["weights"]]}
        validate={({ weights }) => ({ split: hasBudgetBelowFloor({ ...split, weights }) && t("builder.fixFloors") })}
        onSubmit={async ({ weights }, { keepEditing }) => {
          // A write that resolves can still carry networks that failed. Then the dialog keeps its
          // values for another try, rather than treating the resolved promise as success.
          const results = await changeSplit({ weights: weightsFor(split.networks, weights) });
          if (summarizeDeploymentResults(results).failed) keepEditing();
        }}
        onClose={() => setSplitting(false)}
      >
        {({ values }) => (
          <BudgetSplitFields split={{ ...split, ...values }} getNetworkLabel={getNetworkLabel} isOpenAtFirst />
        )}
      </FormDialog>
      <FormDialog
        isOpen={!!lacksCreative}
        title={t("deployments.addCreative")}
        submitLabel={t("deployments.attach")}
        initialValues={{ creativeId: "" }}
        onSubmit={({ creativeId }) => attach({ creative_id: Number(creativeId), network: lacksCreative })}
        onClose={() => setLacksCreative(undefined)}
      >
        <CreativeField required eventId={eventId} objective={objective} destinationUrl={destinationUrl || null} />
      </FormDialog>
    </div>
  );
}
