import { useState } from "react";
import { useTranslation } from "react-i18next";
import { apiClient } from "@/kernel/api/api-client";
import { moment, readAnswer, record, text, type Infer } from "@/kernel/api/record";
import { refresh } from "@/kernel/cache/refresh";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useWrite } from "@/kernel/form/useWrite";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { QrCode } from "@/kit/display/QrCode";
import { Callout } from "@/kit/status/Callout";
import { toWebAddress } from "@/kit/values/web-address";
import { EventSessionDoor } from "@/desks/EventSessionDoor";
import { useSessionLabels } from "@/desks/useSessionLabels";
import { describeSectionFailure } from "@/workspace/describe-failure";
import type { SessionRecord } from "./sessions";

/** The answer that makes a link, and the only one that tells its address. */
const DeskLinkMade = record({ url: text, link: record({ name: text, deskKind: text, expiresAt: moment }) });
type DeskLinkMade = Infer<typeof DeskLinkMade>;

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

  function close() {
    void refresh({ path });
    onClose();
  }

  if (made) return <DoorLink made={made} onClose={() => setMade(undefined)} />;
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

function DoorLink({ made: { url, link }, onClose }: { made: DeskLinkMade; onClose: () => void }) {
  const { t } = useTranslation("eventDesks");
  const { dateTimeLabel } = useSessionLabels(useOpenEvent().timezone);
  const address = toWebAddress(url);
  return (
    <BaseModal
      isOpen
      title={t("address.title", { name: link.name })}
      onClose={onClose}
      actions={<Button onClick={onClose}>{t("address.done")}</Button>}
    >
      {address ? (
        <div className="tw:flex tw:flex-col tw:items-center tw:gap-4">
          <p className="tw:m-0 tw:self-start">
            {t("address.body", { desk: t(`kinds.${link.deskKind}`), until: dateTimeLabel(link.expiresAt) })}
          </p>
          <QrCode value={address} size={200} ariaLabel={t("address.qr", { name: link.name })} />
          <div className="tw:flex tw:max-w-full tw:items-center tw:gap-3">
            <a href={address} target="_blank" rel="noopener noreferrer" className="tw:wrap-anywhere">
              {address}
            </a>
            <Clipboard text={address} ariaLabel={t("address.copy")} tooltipText={t("address.copy")} />
          </div>
          <Callout>{t("address.once")}</Callout>
        </div>
      ) : (
        <Callout iconName="warning">{t("address.alreadyMade")}</Callout>
      )}
    </BaseModal>
  );
}
