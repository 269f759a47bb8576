/*
 * Draws the invitations page of the open event: one tab with sent and scheduled invitations, one
 * with invitation links, and the two dialogs that make new ones. Both action buttons pass through
 * the guard for unpublished events, and the dialog state is set inside the callback given to it.
 * That state holds one value, so the two dialogs can't be open together.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { isUnpublished } from "@/kernel/events/event-query";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { Button } from "@/kit/actions/Button";
import { useUnpublishedEventGuard } from "@/kit/dialogs/useUnpublishedEventGuard";
import { Icon } from "@/kit/icons/Icon";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { ExistingInvitations } from "./ExistingInvitations";
import { CreateLinkDialog, LinkInvitationsCard } from "./LinkInvitations";
import { ScheduledInvitationsList } from "./ScheduledInvitationsList";
import { SendInvitationForm } from "./SendInvitationForm";

export function EventInvitation() {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  const goOn = useGoOn();
  const guard = useUnpublishedEventGuard(isUnpublished(event));
  // Undefined means that neither dialog is mounted.
  const [dialog, setDialog] = useState<"send" | "link">();
  // A click alone doesn't open the dialog: it appears when the guard runs this callback.
  // `guard.dialog` therefore has to stay rendered in the shell below, next to the two dialogs.
  const open = (which: typeof dialog) => void guard.run(() => setDialog(which));
  const close = () => setDialog(undefined);

  const recipients = (
    <>
      <ExistingInvitations event={event} />
      <ScheduledInvitationsList eventId={event.id} />
    </>
  );

  return (
    <DashboardSectionShell
      title={t("invitation.title")}
      actions={
        <Button startIcon={<Icon name="send" />} onClick={() => open("send")}>
          {t("invitation.sendInvitations")}
        </Button>
      }
      secondaryActions={[
        { label: t("linkInvitation.createInvitationLink"), startIcon: "link", onClick: () => open("link") },
      ]}
      tabs={[
        { value: "recipients", label: t("invitation.recipients"), content: recipients },
        { value: "links", label: t("linkInvitation.cardTitle"), content: <LinkInvitationsCard event={event} /> },
      ]}
    >
      {dialog === "send" && (
        <SendInvitationForm event={event} title={t("invitation.sendInvitations")} onClose={close} />
      )}
      {dialog === "link" && (
        <CreateLinkDialog
          eventId={event.id}
          onCreated={() => void goOn({ search: "?tab=links" }, { replace: true })}
          onClose={close}
        />
      )}
      {guard.dialog}
    </DashboardSectionShell>
  );
}
