/*
 * Lists the driver links of an event and lets those who may manage it make and revoke them.
 * `useShareLinks` gives the list and both actions, and `share` is passed on to the dialog. The
 * dialog is mounted only while sharing, so each opening starts afresh. The day and the drivers
 * come from the parent and serve that dialog alone; they don't narrow the list.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { useFormat } from "@/kernel/format/useFormat";
import { useMay } from "@/kernel/roles/useMay";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { LoadState } from "@/kit/status/LoadState";
import { ShareLinkList } from "../share-links/ShareLinkList";
import { useShareLinks } from "../share-links/share-links";
import { DriverLinkDialog } from "./DriverLinkDialog";

interface DriverLinksCardProps {
  eventId: string;
  canManage: boolean;
  /** The one that is shown. */
  day: string;
  /** Whoever drives on that day. */
  drivers: string[];
}

/** The links by which drivers see their day on a phone. */
export function DriverLinksCard({ eventId, canManage, day, drivers }: DriverLinksCardProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport" });
  const format = useFormat();
  const { links, share, revoke } = useShareLinks(eventId, { kind: "driver_day" });
  // A right apart from `canManage`: whoever may make links but lacks this one isn't offered to
  // include contacts in them.
  const canShareContacts = useMay("event.manage");
  // Closing the dialog is the only thing that resets this, so it also has to be closed after a
  // link is made if the list is to stand alone again.
  const [isSharing, setSharing] = useState(false);
  return (
    <Card
      icon="link"
      title={t("linksTitle")}
      subtitle={t("linksSubtitle")}
      rightAction={
        canManage && (
          <Button size="sm" variant="tertiary" onClick={() => setSharing(true)}>
            {t("shareTitle")}
          </Button>
        )
      }
    >
      <LoadState of={links} isEmpty={() => false}>
        {(rows) => (
          <ShareLinkList
            links={rows}
            canManage={canManage}
            isRevoking={revoke.isPending}
            onRevoke={revoke.start}
            formatDate={format.day}
          />
        )}
      </LoadState>
      {isSharing && (
        <DriverLinkDialog
          day={day}
          drivers={drivers}
          canShareContacts={canShareContacts}
          onShare={share}
          onClose={() => setSharing(false)}
        />
      )}
    </Card>
  );
}
