/*
 * Shows a ticket scanner for one session while that session is open, and a notice that the door is
 * closed in any other status. An open session also offers a button that asks the server for a door
 * link; the answer lands in local state, and that state swaps the scanner for the dialog with the
 * address. Dismissing the address clears the state and brings the scanner back, so only the door
 * dialog's own close reaches the parent.
 */
import { useState } from "react";
import { apiClient } from "@/kernel/api/api-client";
import { readAnswer } from "@/kernel/api/record";
import { refresh } from "@/kernel/cache/refresh";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { Callout } from "@/kit/status/Callout";
import { DeskLinkMade } from "@/desks/desk-links";
import { DeskLinkAddressModal } from "@/desks/DeskLinkAddressModal";
import { EventSessionDoor } from "@/desks/EventSessionDoor";
import { useSessionLabels } from "@/desks/useSessionLabels";
import { describeSectionFailure } from "@/workspace/describe-failure";
import type { SessionRecord } from "../sessions";

interface SessionDoorDialogProps {
  eventId: string;
  session: SessionRecord;
  onClose: () => void;
}

/** Scans tickets at a session's door, or gives the door staff a link to do so. */
export function SessionDoorDialog({ eventId, session, onClose }: SessionDoorDialogProps) {
  const { timezone } = useOpenEvent();
  const { t } = useSessionLabels(timezone);
  const [made, setMade] = useState<DeskLinkMade>();
  const path = `event/${eventId}/sessions`;
  const share = useWrite({
    write: async (_: void, attempt) =>
      readAnswer(DeskLinkMade, await apiClient.post(`${path}/${session.id}/door-link`, {}, attempt)),
    failure: (failure) => describeSectionFailure("eventSessions", failure),
    onSuccess: setMade,
  });

  // Scanning changes who has attended, so whatever is cached under this event's sessions is
  // refreshed on the way out. The refresh isn't awaited: the dialog closes at once and the list
  // catches up afterwards.
  function close() {
    void refresh({ path });
    onClose();
  }

  if (made) return <DeskLinkAddressModal made={made} onClose={() => setMade(undefined)} />;
  return (
    <BaseModal
      isOpen
      title={t("door.title", { title: session.title })}
      onClose={close}
      actions={
        <>
          {session.status === "open" && (
            <Button variant="tertiary" data-confirms isLoading={share.isPending} onClick={() => share.start()}>
              {t("door.shareLink")}
            </Button>
          )}
          <Button variant="tertiary" onClick={close}>
            {t("actions.close")}
          </Button>
        </>
      }
    >
      {session.status === "open" ? (
        <EventSessionDoor eventId={eventId} sessionId={session.id} timezone={timezone} />
      ) : (
        <Callout>{t("door.refusals.closed")}</Callout>
      )}
    </BaseModal>
  );
}
