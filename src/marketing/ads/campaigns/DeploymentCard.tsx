/*
 * Shows how one network's part of a campaign stands: its status, its id at the network, the last
 * sync and the last error, with a button for each state the user can do something about. It writes
 * nothing itself; the buttons call back to the parent. The conditions are independent of each
 * other, so a failed deployment that still spends shows both the stop and the launch retry.
 */
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { DefinitionItem, DefinitionList } from "@/kit/display/DefinitionList";
import { Card } from "@/kit/layout/Card";
import { CollapsibleSection } from "@/kit/layout/CollapsibleSection";
import { Callout } from "@/kit/status/Callout";
import { isStillSpending, type AdsCampaign, type AdsDeployment } from "../ads-records";
import { DeploymentStatus } from "../statuses";

interface Props {
  /**
   * Needed besides the deployment, because a failed launch can't be retried while the whole
   * campaign is paused; the card then says to resume first.
   */
  campaign: AdsCampaign;
  deployment: AdsDeployment;
  getNetworkLabel: (network: string) => string;
  /**
   * Offered only for a queued deployment without a creative.
   */
  onAttachCreative: () => void;
  /**
   * Offered after a failure. The label is the risky one when the deployment has no external id, as
   * nothing here then shows whether the network already holds a campaign.
   */
  onRetryLaunch: () => void;
  /**
   * Offered while this network still spends. That is judged on a copy of the campaign with this
   * deployment alone, so spending on another network raises no alarm here.
   */
  onRetryStop: () => void;
  busy: boolean;
}

/**
 * `actions` collects what isn't named before it: the three callbacks.
 */
export function DeploymentCard({ campaign, deployment, getNetworkLabel, busy, ...actions }: Props) {
  // The prefix makes keys relative: `t("lastSynced")` reads `deployments.lastSynced`.
  const { t } = useTranslation("ads", { keyPrefix: "deployments" });
  const format = useFormat();
  const { status, externalCampaignId, lastSyncedAt, lastError, creativeId } = deployment;
  const network = getNetworkLabel(deployment.network);
  return (
    <Card
      title={network}
      aria-label={network}
      rightAction={<DeploymentStatus status={status} />}
      contentClassName="tw:flex tw:flex-col tw:gap-3"
    >
      {status === "draft" && <p className="tw:text-ink-soft">{t("notLaunched", { network })}</p>}
      {(externalCampaignId || lastSyncedAt) && (
        <DefinitionList layout="rows">
          {externalCampaignId && (
            <DefinitionItem label={t("externalId")}>
              <span className="tw:flex tw:items-center tw:gap-2">
                <span className="tw:truncate">{externalCampaignId}</span>
                <Clipboard text={externalCampaignId} />
              </span>
            </DefinitionItem>
          )}
          {lastSyncedAt && <DefinitionItem label={t("lastSynced")}>{format.moment(lastSyncedAt)}</DefinitionItem>}
        </DefinitionList>
      )}
      {isStillSpending({ ...campaign, deployments: [deployment] }) && (
        <>
          <Callout role="alert" iconName="warning">
            <strong>{t("stillSpendingTitle")}</strong>
            <p>{t("stillSpendingBody", { network })}</p>
          </Callout>
          <Button fitContent data-confirms disabled={busy} onClick={actions.onRetryStop}>
            {t("retryStop", { network })}
          </Button>
        </>
      )}
      {lastError && (
        <CollapsibleSection title={t("errorSummary", { network })} defaultOpen={false}>
          <p className="tw:text-sm tw:break-words tw:whitespace-pre-line">{lastError}</p>
        </CollapsibleSection>
      )}
      {status === "queued" && !creativeId && (
        <Button variant="tertiary" fitContent disabled={busy} onClick={actions.onAttachCreative}>
          {t("addCreative")}
        </Button>
      )}
      {status === "failed" && (
        <Button
          variant="tertiary"
          fitContent
          data-confirms
          disabled={busy || campaign.status === "paused"}
          onClick={actions.onRetryLaunch}
        >
          {t(externalCampaignId ? "retryLaunch" : "retryLaunchRisky")}
        </Button>
      )}
      {status === "failed" && campaign.status === "paused" && (
        <p className="tw:text-sm tw:text-ink-soft">{t("resumeFirst")}</p>
      )}
    </Card>
  );
}
