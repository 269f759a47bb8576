/*
 * Loads the campaign named in the route and shows it with its main lifecycle button, the results
 * of the last action and three tabs. `CampaignPage` deals with loading, failure and a campaign
 * that is gone; `Campaign` renders only once there is data. It calls `useCampaignActions` once and
 * passes the result on to the networks tab, so the header button, the retry button and the cards
 * share one `busy` and one `last`.
 */
import { useTranslation } from "react-i18next";
import { useParams } from "react-router";
import { failureStatus } from "@/kernel/api/failures";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { useIsResting } from "@/kit/actions/useIsResting";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { LoadState } from "@/kit/status/LoadState";
import { isStillSpending, type AdsCampaign } from "../ads-records";
import { campaignReads, campaignsAddress, draftAddress, saveCampaign, type LifecycleAction } from "../ads-service";
import { useAdsCampaign, useNetworkLabel } from "../ads-service";
import { useBudgetText, useEndText } from "../BudgetSplitView";
import { EventPageNotice } from "../EventPageNotice";
import { PerformancePanel } from "../overview/PerformancePanel";
import { CampaignStatus } from "../statuses";
import { ActionResultList } from "./ActionResultList";
import { CampaignNetworks } from "./CampaignNetworks";
import { CampaignSettings } from "./CampaignSettings";
import { useCampaignActions } from "./useCampaignActions";

/**
 * The action the header button offers for a status. A status without an entry, such as
 * "completed", gets no button from here.
 */
const NEXT_ACTION: Record<string, LifecycleAction | undefined> = {
  draft: "deploy",
  scheduled: "deploy",
  active: "pause",
  paused: "resume",
};
/**
 * Maps the kind of the last result to the action that repeats it. The keys are result kinds, not
 * actions: a deploy is recorded as "launch". "creative" and "budget" have no entry, since
 * repeating them would need the values of their dialog.
 */
const RETRIES: Record<string, LifecycleAction | undefined> = { launch: "deploy", pause: "pause", resume: "resume" };

export function CampaignPage() {
  const { t } = useTranslation("ads");
  const brandId = useOpenBrand().id;
  // A missing route parameter becomes an empty id, as the hook has to be called on every render.
  const campaign = useAdsCampaign(brandId, useParams().campaignId ?? "");
  const back = { to: campaignsAddress(brandId), label: t("campaigns.title") };
  // One that the server no longer has isn't shown as it was.
  const isGone = failureStatus(campaign.error) === 404;
  // The query may still hold the campaign from before a 404, hence both checks, and hence `data:
  // undefined` for the `LoadState` below. The key mounts a new `Campaign` for another id, so the
  // last result of one campaign never shows up on the next.
  if (campaign.data && !isGone) return <Campaign key={campaign.data.id} campaign={campaign.data} back={back} />;
  return (
    <DashboardSectionShell title={t("campaigns.campaign")} back={back}>
      <LoadState of={{ ...campaign, data: undefined }}>{() => null}</LoadState>
    </DashboardSectionShell>
  );
}

function Campaign({ campaign, back }: { campaign: AdsCampaign; back: { to: string; label: string } }) {
  const { t } = useTranslation("ads");
  const brandId = useOpenBrand().id;
  const actions = useCampaignActions(brandId, campaign);
  const networkLabel = useNetworkLabel(brandId);
  const budget = useBudgetText()(campaign);
  const end = useEndText()(campaign);
  const format = useFormat();
  const { id, name, status, eventName, objective, deployments, startsAt } = campaign;
  const { last, busy, run } = actions;
  // Unscheduling is a plain save that puts the status back to "draft", not a lifecycle action. So
  // it leaves `last` alone and has a pending state of its own.
  const unschedule = useWrite({
    write: (_: void, attempt) => saveCampaign(brandId, id, { status: "draft" }, attempt),
    refreshes: campaignReads(brandId),
    success: t("campaigns.unscheduled"),
    failure: t("builder.saveFailed"),
  });
  // Once a campaign is over, a missing destination no longer brings up the event page notice.
  const isOver = status === "completed" || status === "archived";
  // Spending outranks the status: when `isStillSpending` holds, the button says "pause" even if
  // the status is "paused", where the map alone would say "resume". Without deployments there is
  // nothing to act on and no button.
  const next = deployments.length ? (isStillSpending(campaign) ? "pause" : NEXT_ACTION[status]) : undefined;
  const isResting = useIsResting(next);
  // Stays undefined before the first action and after kinds that can't be repeated. After a launch
  // it is "deploy", and the button runs it with `showNoop` set.
  const retry = last && RETRIES[last.kind];

  return (
    <DashboardSectionShell
      title={name}
      badge={<CampaignStatus campaign={campaign} />}
      subtitle={[
        eventName,
        t(`objectives.${objective}`),
        campaign.budgetCents && budget,
        status === "scheduled" && t("campaigns.startsAt", { time: format.moment(startsAt) }),
        end,
      ]
        .filter(Boolean)
        .join(" · ")}
      back={back}
      actions={
        next && (
          <Button data-confirms isLoading={busy} disabled={isResting} onClick={() => run(next)}>
            {t(`lifecycle.${next}`)}
          </Button>
        )
      }
      secondaryActions={[
        status === "draft" && { label: t("campaigns.continueDraft"), to: draftAddress(brandId, id) },
        status === "scheduled" && {
          label: t("campaigns.unschedule"),
          disabled: unschedule.isPending,
          onClick: () => unschedule.start(),
        },
      ]}
      tabs={[
        { value: "performance", label: t("tabs.performance"), content: <PerformancePanel campaignId={id} /> },
        {
          value: "networks",
          label: t("tabs.networks"),
          content: <CampaignNetworks campaign={campaign} actions={actions} />,
        },
        {
          value: "settings",
          label: t("tabs.settings"),
          content: <CampaignSettings campaign={campaign} />,
          keepAlive: true,
        },
      ]}
    >
      {!isOver && !campaign.destinationUrl && <EventPageNotice eventId={campaign.eventId} />}
      {last && (
        <ActionResultList
          {...last}
          getNetworkLabel={networkLabel}
          renderAction={() =>
            retry && (
              <Button
                variant="tertiary"
                size="xs"
                fitContent
                data-confirms
                disabled={busy}
                onClick={() => run(retry, true)}
              >
                {t("common:tryAgain")}
              </Button>
            )
          }
        />
      )}
    </DashboardSectionShell>
  );
}
