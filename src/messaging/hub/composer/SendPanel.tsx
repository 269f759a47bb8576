/*
 * Offers to send, schedule or test a saved campaign and shows the verdict of its preflight check.
 * The buttons act on the campaign as saved, not on the form, so unsaved edits block sending and
 * scheduling and dim the verdict. Both of these steps go through `takeStep` with the version the
 * user had on screen and share their refresh and their messages. A version conflict while sending
 * is looked into once more, since the message may already be on its way.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { isVersionConflict } from "@/kernel/api/failures";
import { queryClient } from "@/kernel/cache/query-client";
import { DatedEventName } from "@/kernel/events/DatedEventName";
import { useEvent } from "@/kernel/events/event-query";
import { useWrite } from "@/kernel/form/useWrite";
import { useFormat } from "@/kernel/format/useFormat";
import { Button } from "@/kit/actions/Button";
import { cn } from "@/kit/cn";
import { useForm } from "@/kit/form/useForm";
import { Card } from "@/kit/layout/Card";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import { messagingComposerWalkthrough } from "@/kit/walkthrough/definitions/messaging";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { labelBefore } from "@/kit/values/labelled";
import { sentenceGap } from "@/kit/values/sentences";
import { askedForTickets, audienceLabelOf } from "../../audience-rules";
import { ChosenAudience } from "../../classic/ChosenAudience";
import { messagingPath } from "../messaging-api";
import type { CampaignPreflight, MessagingCampaign } from "../messaging-records";
import { campaignQuery, preflightQuery, takeStep, useLeadsNowhere } from "../campaign-service";
import { ScheduleDialog } from "./ScheduleDialog";

const LEVEL_ICONS = { error: "error-circle", warning: "warning", info: "info" } as const;
/**
 * Codes of the checks that offer a switch to marketing beside their message.
 */
const MARKETING_CHECKS = ["looks_like_marketing", "audience_needs_marketing"];

/**
 * Gives the formatted price, or something falsy when there is no SMS part or no estimate yet. The
 * test is against null, so an estimate of 0 cents is still shown as a price.
 */
function useCost(preflight: CampaignPreflight | undefined) {
  const format = useFormat();
  const sms = preflight?.sms;
  return sms && sms.estimatedCostCents !== null && format.money(sms.estimatedCostCents, sms.currency);
}

interface VerdictProps {
  preflight: CampaignPreflight;
  /**
   * The warning text itself, or false when there is nothing to warn of.
   */
  leadsNowhere: string | false;
  maySendAsMarketing: boolean;
}

function Verdict({ preflight, leadsNowhere, maySendAsMarketing }: VerdictProps) {
  const { t } = useTranslation("messaging", { keyPrefix: "checks" });
  const format = useFormat();
  // The offer to send as marketing only sets the purpose in the form. It is hidden while the form
  // has unsaved changes, and the preflight learns of the new purpose once the message is saved.
  const { isDirty, set } = useForm();
  const cost = useCost(preflight);
  // An `audience.count` of null means no number is known and hides the line, while 0 is a real
  // count and is shown. The "all good" line needs both an empty list of checks and no
  // `leadsNowhere` warning, as that warning comes from outside the preflight.
  const { ready, audience, sms, checks } = preflight;
  return (
    // It is about the message as it was last saved.
    <div className={cn("tw:flex tw:flex-col tw:gap-3", isDirty && "tw:opacity-60")}>
      <div>
        <p className="tw:font-semibold">{t(ready ? "ready" : "notReady")}</p>
        {audience.count !== null && (
          <p>{t("audience", { count: audience.count, formatted: format.number(audience.count) })}</p>
        )}
        {sms && (
          <p>
            {[t("smsParts", { count: sms.segments, characters: sms.characters }), cost && t("smsCost", { cost })]
              .filter(Boolean)
              .join(" ")}
          </p>
        )}
        {!checks.length && !leadsNowhere && <p className="tw:text-ink-soft">{t("allGood")}</p>}
      </div>
      {leadsNowhere && <Callout iconName="warning">{leadsNowhere}</Callout>}
      {checks.map(({ code, level, message }) => (
        <Callout key={code + message} iconName={LEVEL_ICONS[level]}>
          <p>
            <span className="tw:sr-only">{labelBefore(t(`levels.${level}`))}</span>
            {message}
          </p>
          {!isDirty && maySendAsMarketing && MARKETING_CHECKS.includes(code) && (
            <Button variant="tertiary" size="xs" fitContent onClick={() => set("purpose", "marketing")}>
              {t("sendAsMarketing")}
            </Button>
          )}
        </Callout>
      ))}
    </div>
  );
}

interface SendPanelProps {
  brandId: string;
  campaign: MessagingCampaign;
  onTest: () => void;
}

/** Sending names the version that the user has seen, so a teammate's later change never goes out unseen. */
export function SendPanel({ brandId, campaign, onTest }: SendPanelProps) {
  const { t } = useTranslation("messaging");
  const format = useFormat();
  const { isDirty } = useForm();
  // Doubles as the open state of the schedule dialog, with undefined for closed. It keeps the
  // version from the moment of the click, so a campaign refreshed behind the open dialog doesn't
  // slip a newer version into the request.
  const [scheduledVersion, setScheduledVersion] = useState<number>();
  const query = campaignQuery(brandId, campaign.id);
  // With no stale time, a cached verdict is fetched anew when the panel mounts, and `isFetching`
  // keeps the buttons blocked until the answer is in.
  const preflight = useQuery({ ...preflightQuery(brandId, campaign.id), staleTime: 0 });
  const cost = useCost(preflight.data);
  const leadsNowhere = useLeadsNowhere(campaign);
  const { data: event } = useEvent(campaign.eventId);
  useWalkthrough(messagingComposerWalkthrough, { enabled: campaign.allowedActions.includes("send") });
  // Null covers both a preflight that hasn't loaded and an unknown count; the confirmation then
  // leaves the number out.
  const count = preflight.data?.audience.count ?? null;
  const name = campaign.name || t("editor.untitled");
  const audience = format.inSentence(audienceLabelOf(t, campaign));

  const shared = {
    refreshes: { path: messagingPath(brandId) },
    // The message follows the status that comes back, not the button pressed, so a campaign
    // returned as "sent" reads `history.to.sent`.
    success: ({ status }: MessagingCampaign) => t(`history.to.${status}`),
    failure: { version_conflict: t("send.changedMeanwhile") },
  };
  // The confirmation sums up what will go out: event, name, audience, head count and cost, as far
  // as they are known. `send.start` is given the version, and `send.dialog` has to be rendered
  // below for the question to appear.
  const send = useWrite({
    ...shared,
    isLetter: true,
    async write(version: number, attempt) {
      try {
        // The `await` matters: without it a rejected promise would leave the function without
        // passing through the `catch`.
        return await takeStep(brandId, campaign.id, "send", { version }, attempt);
      } catch (failure) {
        // Failures other than a version conflict say nothing about the campaign having gone out,
        // so they are passed on at once.
        if (!isVersionConflict(failure)) throw failure;
        // A stale time of 0 makes this ask the server instead of returning the cached campaign. If
        // the request itself fails, `now` is undefined and the conflict below is reported, not the
        // failed lookup.
        const now = await queryClient.fetchQuery({ ...query, staleTime: 0 }).catch(() => undefined);
        // It has gone out from another tab, or by a colleague: the page then says when and by whom.
        if (now && ["sending", "sent"].includes(now.status)) return now;
        // The campaign was changed but not sent, so the conflict stands and the user gets the
        // `version_conflict` text. If version 7 was confirmed and a colleague has saved version 8,
        // nothing goes out.
        throw failure;
      }
    },
    confirm: {
      title: t("send.confirmTitle"),
      message: (
        <>
          {event && <DatedEventName event={event} />}
          {t(campaign.channel === "sms" ? "send.summarySms" : "send.summaryEmail", { name, audience })}
          {sentenceGap()}
          <ChosenAudience
            eventId={campaign.eventId}
            ticketIds={campaign.audience.ticketTypeIds}
            addOnIds={campaign.audience.addOnIds}
          />
          {count !== null && `${t("send.people", { count, formatted: format.number(count) })} `}
          {cost && `${t("send.cost", { cost })}. `}
          {leadsNowhere && `${leadsNowhere} `}
          {t("send.cannotUndo")}
        </>
      ),
      confirmLabel: t("send.confirm"),
      cancelLabel: t("send.keepEditing"),
    },
  });
  // Has no confirmation of its own, because the schedule dialog already asks for one. It is called
  // directly, and its promise goes back to the dialog through `onConfirm`.
  const schedule = useWrite({
    ...shared,
    write: (body: { scheduledAt: string; version?: number }, attempt) =>
      takeStep(brandId, campaign.id, "schedule", body, attempt),
  });

  // The campaign record lists the steps it permits; a button whose step is missing isn't rendered
  // at all, whereas `isBlocked` only disables it.
  const may = (action: string) => campaign.allowedActions.includes(action);
  // Missing data counts as not ready, so the buttons stay disabled while loading, after a failed
  // check and during a refetch. The test button doesn't depend on this.
  const isBlocked = isDirty || !preflight.data?.ready || preflight.isFetching;
  // Compared with `false` on purpose of timing: while the preflight is loading, `ready` is
  // undefined and no obstacle is named, although the buttons are disabled. Unsaved changes come
  // first, since the verdict doesn't cover them.
  const obstacle = isDirty ? t("editor.saveFirst") : preflight.data?.ready === false && t("editor.notReady");
  return (
    <>
      <Card
        title={t("editor.sendTitle")}
        contentClassName="tw:flex tw:flex-col tw:gap-2"
        data-walkthrough="messaging-composer-send"
      >
        {may("send") && (
          <Button data-confirms fullWidth disabled={isBlocked} onClick={() => send.start(campaign.version)}>
            {t("send.confirm")}
          </Button>
        )}
        <div className="tw:grid tw:grid-cols-2 tw:gap-2">
          {may("schedule") && (
            <Button
              variant="tertiary"
              fullWidth
              disabled={isBlocked}
              onClick={() => setScheduledVersion(campaign.version)}
            >
              {t("schedule.confirm")}
            </Button>
          )}
          {may("test") && (
            <Button variant="tertiary" fullWidth onClick={onTest}>
              {t("test.title")}
            </Button>
          )}
        </div>
        {obstacle && <p className="tw:text-sm tw:text-ink-soft">{obstacle}</p>}
      </Card>
      <Card
        title={t("checks.title")}
        contentClassName="tw:flex tw:flex-col tw:gap-3"
        data-walkthrough="messaging-composer-checks"
      >
        {isDirty && <p className="tw:text-sm tw:text-ink-soft">{t("checks.unsaved")}</p>}
        <LoadState of={preflight}>
          {(verdict) => (
            <Verdict
              preflight={verdict}
              leadsNowhere={leadsNowhere}
              maySendAsMarketing={!askedForTickets(campaign.audience)}
            />
          )}
        </LoadState>
      </Card>
      {send.dialog}
      {scheduledVersion !== undefined && (
        <ScheduleDialog
          campaign={campaign}
          onConfirm={(scheduledAt) => schedule({ scheduledAt, version: scheduledVersion })}
          onClose={() => setScheduledVersion(undefined)}
        />
      )}
    </>
  );
}
