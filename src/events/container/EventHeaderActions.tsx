import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useFormat } from "@/kernel/format/useFormat";
import { EventStatusBadge } from "../cards/EventStatusBadge";
import { hasPassed, isCalledOff, isEventCancelled } from "@/kernel/events/event-time";
import { HeaderActions } from "@/kernel/frame/header/header-actions";
import { useAppSelector } from "@/kernel/store/store";
import { SecondaryActions } from "@/kit/actions/Actions";
import { Button } from "@/kit/actions/Button";
import { copyAndTell } from "@/kit/actions/copy-text";
import { cn } from "@/kit/cn";
import { labelled } from "@/kit/values/labelled";
import { Callout } from "@/kit/status/Callout";
import { buildPublicEventUrl, isEventPublished, type Event } from "@/kernel/events/event";
import { useSalesStart } from "../useSalesStart";
import { mayOperateEvent } from "./event-access";
import { EventActionButton } from "./EventActionButton";
import { useEventPublishing } from "./useEventPublishing";
import { usePlxSync } from "./usePlxSync";

/** The event's standing and its preview and publish buttons, in the frame's header. */
export function EventHeaderActions({ event }: { event: Event }) {
  const { t } = useTranslation(["common", "events"]);
  const format = useFormat();
  const mayOperate = useAppSelector((state) => mayOperateEvent(event, state.auth.user));
  const publishing = useEventPublishing(event);
  const plxSync = usePlxSync(event);
  const isPublished = isEventPublished(event);
  const mayPublish = mayOperate && !isPublished && !isEventCancelled(event);
  const loading = publishing.isChanging(event.id);
  const date = event.scheduledAt && format.venueTime(event.scheduledAt);
  const publishTooltip = event.flagDraft
    ? t("events:container.finishDraftFirst")
    : date && t("eventScheduledTooltip", { date });

  return (
    <>
      <HeaderActions>
        {/* A phone has the room for the event's name, and for what everybody at work on it must know. */}
        <span className={cn("tw:flex", !isCalledOff(event) && "tw:max-sm:sr-only")}>
          <EventStatusBadge event={event} />
        </span>
        <SecondaryActions
          size="sm"
          menuLabel={labelled(t("actions"), event.displayName)}
          actions={[
            plxSync,
            (isPublished || mayOperate) && {
              label: t(isPublished ? "viewPage" : "preview"),
              startIcon: "eye",
              onClick: () =>
                open(buildPublicEventUrl(event, "event", isPublished, event.previewKey), "_blank", "noopener"),
            },
            mayOperate &&
              isPublished && {
                label: t("events:list.unpublish"),
                startIcon: "ban",
                isFolded: true,
                isLoading: loading,
                onClick: () => publishing.handlePublish(event, false),
              },
            mayPublish &&
              !!event.scheduledAt && {
                label: t("reschedule"),
                startIcon: "calendar-2",
                disabled: loading,
                onClick: () => publishing.openScheduleDialog(event),
              },
          ]}
        />
        {mayPublish && (
          <EventActionButton
            title={t("publish")}
            iconName="publish"
            disabled={event.flagDraft}
            loading={loading}
            tooltipText={publishTooltip}
            onClick={() => publishing.openPublishDialog(event)}
          />
        )}
      </HeaderActions>
      {publishing.dialogs}
      {isPublished && !isEventCancelled(event) && publishing.isJustPublished && (
        <Callout iconName="tick-circle" onDismiss={publishing.forgetPublished} className="tw:mb-4 tw:md:mb-5">
          {event.flagInvitationsOnly ? <ToInvitations event={event} /> : <PublicLink event={event} />}
        </Callout>
      )}
    </>
  );
}

/** Brings the address that buyers open, for the organiser to send out, and says from when on they can buy there. */
function PublicLink({ event }: { event: Event }) {
  const { t } = useTranslation(["common", "events"]);
  const format = useFormat();
  const link = buildPublicEventUrl(event, "event", true);
  const salesStart = useSalesStart(event);
  return (
    <>
      <p>
        {t("events:publish.publicLink")}{" "}
        <a href={link} target="_blank" rel="noreferrer" className="tw:link">
          {link.replace(/^https?:\/\//, "")}
        </a>
      </p>
      {salesStart && !hasPassed(salesStart, event.timezone) && (
        <p>{labelled(t("events:publish.ticketsOnSale"), format.venueTime(salesStart))}</p>
      )}
      <Button variant="tertiary" size="sm" onClick={() => void copyAndTell(link, t("events:container.linkCopied"))}>
        {t("copyLink")}
      </Button>
    </>
  );
}

/** The event's address alone lets nobody buy. */
function ToInvitations({ event }: { event: Event }) {
  const { t } = useTranslation("events");
  return (
    <>
      <p>{t("eventSettings.invitationsOnlyHint")}</p>
      <Button as={Link} variant="tertiary" size="sm" to={`/event/${event.id}/invitations`}>
        {t("invitation.sendInvitations")}
      </Button>
    </>
  );
}
