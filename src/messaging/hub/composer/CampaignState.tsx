/*
 * Tells what has happened to a campaign, in two parts. `CampaignState` shows a banner for the
 * current status, a button to cancel or reopen where that is possible, and the results once there
 * are some. `CampaignHistoryPanel` lists the past changes of status. Both follow the `campaign`
 * they are given: a step taken here refreshes the brand's messaging data, and a new status makes
 * the history load again.
 */
import { useQuery } from "@tanstack/react-query";
import { useTranslation } from "react-i18next";
import { useWrite } from "@/kernel/form/useWrite";
import { percentOf } from "@/kernel/format/numbers";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { StatStrip } from "@/kit/display/StatStrip";
import { Timeline, TimelineItem, type TimelineTone } from "@/kit/display/Timeline";
import { Card } from "@/kit/layout/Card";
import type { IconName } from "@/kit/icons/Icon";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { sentences } from "@/kit/values/sentences";
import { messagingPath } from "../messaging-api";
import { ownStepOf, type MessagingCampaign } from "../messaging-records";
import { historyQuery, takeStep, useLeadsNowhere } from "../campaign-service";

interface CampaignProps {
  brandId: string;
  campaign: MessagingCampaign;
}

/**
 * A status missing here falls back to the `info` icon; one missing from `TONES` leaves the tone
 * undefined.
 */
const ICONS: Partial<Record<string, IconName>> = { sent: "tick-circle", failed: "error-circle" };
const TONES: Record<string, TimelineTone> = { scheduled: "accent", sent: "success", failed: "danger" };

/** What has become of a message that is no draft any more, and the way back where there is one. */
export function CampaignState({ brandId, campaign }: CampaignProps) {
  const { t } = useTranslation("messaging");
  const format = useFormat();
  const { id, status, stats } = campaign;
  const toDraft = useWrite({
    write: (action: "cancel" | "reopen", attempt) => takeStep(brandId, id, action, {}, attempt),
    refreshes: { path: messagingPath(brandId) },
    // Names the status the campaign has after the step, as `takeStep` returns it, not the action
    // that was asked for.
    success: (now) => t(`history.to.${now.status}`),
  });
  // This can be null even when there are stats, so the strip tests it again before adding the
  // rate.
  const openRate = stats && percentOf(stats.openRate, stats.opened, stats.delivered);
  const leadsNowhere = useLeadsNowhere(campaign);
  const wayBack = ownStepOf(campaign);
  // The hooks stand above this return because React needs them in the same order on every render.
  // Past it, `wayBack` can no longer be `update`, which is what lets it be passed to `toDraft`.
  if (status === "draft" || wayBack === "update") return null;
  const who = campaign.approvedBy?.name || t("history.system");
  // All the texts are built on each render, but only the one for `status` is shown. A status
  // without an entry gets a callout only if there is a way back.
  const news: Partial<Record<string, string>> = {
    scheduled: sentences(t("editor.scheduledBanner", { time: format.moment(campaign.scheduledAt) }), leadsNowhere),
    sending: t("editor.sendingBanner"),
    sent: t("editor.sentBanner", { who, time: format.moment(campaign.sentAt) }),
    failed: sentences(campaign.failureReason, t("editor.failedHint")),
  };
  // `opened` is compared with null so that 0 opens still show as a figure; only an unknown number
  // is left out.
  return (
    <>
      {(news[status] || wayBack) && (
        <Callout role="status" iconName={ICONS[status] ?? "info"}>
          {news[status] && <p>{news[status]}</p>}
          {wayBack && (
            <Button
              data-confirms
              variant="tertiary"
              size="sm"
              fitContent
              isLoading={toDraft.isPending}
              onClick={() => toDraft.start(wayBack)}
            >
              {t(wayBack === "cancel" ? "editor.cancelSchedule" : "editor.backToDraft")}
            </Button>
          )}
        </Callout>
      )}
      {stats && (
        <StatStrip
          ariaLabel={t("results.title")}
          items={Object.entries({
            recipients: format.number(stats.recipients),
            delivered: format.number(stats.delivered),
            ...(stats.opened !== null && { opened: format.number(stats.opened) }),
            ...(openRate !== null && { openRate: format.percent(openRate) }),
          }).map(([key, value]) => ({ key, label: t(`results.${key}`), value }))}
        />
      )}
    </>
  );
}

export function CampaignHistoryPanel({ brandId, campaign }: CampaignProps) {
  const { t } = useTranslation("messaging", { keyPrefix: "history" });
  const format = useFormat();
  // The status is added at the end of the key, so going from `scheduled` to `sent` makes a new key
  // and loads the history again. The original key stays as the prefix, so refreshes that match by
  // prefix still reach it.
  const query = historyQuery(brandId, campaign.id);
  // The status also moves on by the server's clock.
  const history = useQuery({ ...query, queryKey: [...query.queryKey, campaign.status] });
  return (
    <Card title={t("title")}>
      <LoadState of={history} empty={<p className="tw:text-ink-soft">{t("empty")}</p>}>
        {(transitions) => (
          <Timeline ariaLabel={t("title")}>
            {transitions.map(({ id, toStatus, actor, actorType, createdAt }) => {
              // A change without a named actor is credited to Orin or to the system. Below, a
              // status that has no translation is shown by its raw name.
              const who = actor?.name || t(actorType === "orin" ? "orin" : "system");
              return (
                <TimelineItem
                  key={id}
                  spacing="compact"
                  tone={TONES[toStatus]}
                  title={t(`to.${toStatus}`, { defaultValue: toStatus })}
                  meta={`${format.moment(createdAt)} · ${t("by", { who })}`}
                />
              );
            })}
          </Timeline>
        )}
      </LoadState>
    </Card>
  );
}
