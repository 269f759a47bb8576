/*
 * Shows the messages of the open event, with emails and SMS texts on two tabs, and opens the
 * composer that fits the tab. The route decides the tab; the one piece of local state is whether
 * the composer is open. Each tab component runs its own query for what was sent, so the hidden
 * tab, which isn't mounted, neither loads nor polls. The compose button is disabled once the
 * messaging window is closed, and otherwise goes through the guard for unpublished events.
 */
import { useQuery } from "@tanstack/react-query";
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Link, useNavigate } from "react-router";
import type { Event } from "@/kernel/events/event";
import { isUnpublished } from "@/kernel/events/event-query";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useCurrentRoute } from "@/kernel/frame/route";
import { whenWanted } from "@/kernel/when-wanted";
import { Button } from "@/kit/actions/Button";
import { useUnpublishedEventGuard } from "@/kit/dialogs/useUnpublishedEventGuard";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Callout } from "@/kit/status/Callout";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import { TabsGroup } from "@/kit/tabs/TabsGroup";
import { messagingPageWalkthrough } from "@/kit/walkthrough/definitions/messaging";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { EmailComposerModal } from "../EmailComposerModal";
import { useEventMessagingAccess } from "../use-messaging-access";
import { mailoutsQuery } from "./history/mailout";
import { ScheduledEmails } from "./history/ScheduledEmails";
import { SentEmailsTable, SentSmsTable } from "./history/SentMessagesTable";
import { useMailchimpSection } from "./useMailchimpSection";
import { useMessagingWindow } from "./useMessagingWindow";

const { anchors } = messagingPageWalkthrough;
/**
 * The SMS composer comes through a dynamic import, unlike the email composer, which is imported at
 * the top. The wrapper needs the component itself, so the named export is picked from the loaded
 * module.
 */
const SmsComposer = whenWanted(async () => (await import("./sms/SmsComposer")).SmsComposer);

export function EventMessaging() {
  const { t } = useTranslation("events", { keyPrefix: "messaging" });
  const { t: marketing } = useTranslation("marketing");
  const event = useOpenEvent();
  const navigate = useNavigate();
  // A missing route counts as email, as does a path with another ending. Changing tabs therefore
  // means navigating, and the address is replaced so that the Back button leaves the page instead
  // of stepping through the tabs.
  const isSms = !!useCurrentRoute()?.path.endsWith("/sms");
  const { isClosed, notice } = useMessagingWindow(event);
  // The guard gets the opening of the composer as a callback and decides when to run it. Its
  // dialog is rendered at the end of the page; without that, it would have nowhere to ask.
  const unpublished = useUnpublishedEventGuard(isUnpublished(event));
  const [isComposing, setComposing] = useState(false);
  const Composer = isSms ? SmsComposer : EmailComposerModal;
  // The email card that the walkthrough points at is mounted on the email tab alone, so the tour
  // is off on the SMS tab. It is also off while a composer covers the page.
  useWalkthrough(messagingPageWalkthrough, { enabled: !isSms && !isComposing });

  return (
    <DashboardSectionShell
      title={t("title")}
      actions={
        <Button disabled={isClosed} onClick={() => unpublished.run(() => setComposing(true))}>
          {isSms ? t("sendSmsButton") : t("newEmailButton")}
        </Button>
      }
      secondaryActions={[
        { label: marketing("emailTemplates.title"), to: `/event/${event.id}/email-templates/classic` },
      ]}
    >
      <MessagingHubCallout event={event} />
      {notice}
      <TabsGroup
        variant="sections"
        aria-label={t("title")}
        tabs={[
          { value: "classic", label: t("tabEmail") },
          // The card itself lies behind this tab.
          { value: "sms", label: <span data-walkthrough={anchors.smsCard}>{t("tabSMS")}</span> },
        ]}
        selectedValue={isSms ? "sms" : "classic"}
        onChange={(tab) => void navigate(`/event/${event.id}/messaging/${tab}`, { replace: true })}
      />
      {isSms ? <SmsTab event={event} /> : <EmailTab event={event} />}
      {isComposing && <Composer event={event} onClose={() => setComposing(false)} />}
      {unpublished.dialog}
    </DashboardSectionShell>
  );
}

function MessagingHubCallout({ event }: { event: Event }) {
  const { t } = useTranslation("messaging", { keyPrefix: "eventCallout" });
  // The access hook stands first in the condition so that it runs on every render; behind the
  // owner check it could be skipped, which React forbids.
  if (!useEventMessagingAccess().hasAccess || !event.owner.id) return null;
  return (
    <Callout iconName="intelligence">
      {t("text")}
      <Button as={Link} to={`/event/${event.id}/messaging/overview`} variant="tertiary" size="xs">
        {t("action")}
      </Button>
    </Callout>
  );
}

function EmailTab({ event }: { event: Event }) {
  const { t } = useTranslation("events", { keyPrefix: "messaging" });
  // The last argument picks the kind of message: "mailouts" here, "sms_messages" in the SMS tab.
  // Both use the same origin, the event's id under the type "events".
  const sent = useQuery(mailoutsQuery({ type: "events", id: event.id }, "mailouts"));
  // The hook may give nothing, and then the card is left out together with its title.
  const mailchimp = useMailchimpSection({ event });
  return (
    <>
      <Card title={t("emailCardTitle")} data-walkthrough={anchors.emailCard}>
        <LoadState
          of={sent}
          empty={
            <EmptyState iconName="messaging" title={t("noEmailsSentTitle")} description={t("noEmailsSentMessage")} />
          }
        >
          {(mailouts) => <SentEmailsTable mailouts={mailouts} label={t("emailCardTitle")} />}
        </LoadState>
      </Card>
      <ScheduledEmails event={event} />
      {mailchimp && <Card title={t("mailchimpCardTitle")}>{mailchimp}</Card>}
    </>
  );
}

/**
 * Adds a 30-second refetch to the shared query options. A text that the server lists 40 seconds
 * after this tab's first load is picked up by the second refetch, at about 60 seconds. Polling
 * ends when the tab unmounts.
 */
function SmsTab({ event }: { event: Event }) {
  const { t } = useTranslation("events", { keyPrefix: "messaging" });
  // Texts take a while to go out, and are listed only then.
  const sent = useQuery({
    ...mailoutsQuery({ type: "events", id: event.id }, "sms_messages"),
    refetchInterval: 30_000,
  });
  return (
    <Card title={t("smsCardTitle")}>
      <LoadState
        of={sent}
        empty={<EmptyState iconName="messaging" title={t("noSmsSentTitle")} description={t("noSmsSentMessage")} />}
      >
        {(mailouts) => <SentSmsTable mailouts={mailouts} label={t("smsCardTitle")} />}
      </LoadState>
    </Card>
  );
}
