/*
 * Fills the general share dialog with what a rooming list needs: its texts, whether contacts can
 * be included, and a lifetime worked out from the event's end and today. Making the link and
 * closing are passed straight through.
 */
import { useTranslation } from "react-i18next";
import { useEventNow } from "@/artists/useEventNow";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { lifetimeThrough } from "@/workspace/link-lifetimes";
import { ShareLinkDialog } from "@/workspace/ShareLinkDialog";
import type { ShareLink, ShareLinkDraft } from "../share-links/share-links";

interface RoomingShareDialogProps {
  hotelName: string;
  canShareContacts: boolean;
  onShare: (draft: ShareLinkDraft) => Promise<ShareLink>;
  onClose: () => void;
}

/** Makes a link to a hotel's rooming list. */
export function RoomingShareDialog({ hotelName, canShareContacts, ...rest }: RoomingShareDialogProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "roomingList" });
  // An event without an end date gives "", so the `slice` further down still has a string to work
  // on.
  const { endDate = "" } = usePlannedEvent();
  // Ten characters keep just the day of an ISO time: `2030-06-14T09:30` becomes `2030-06-14`.
  const today = useEventNow().slice(0, 10);
  return (
    <ShareLinkDialog
      kind="rooming-list"
      title={t("shareTitle", { hotel: hotelName })}
      intro={t("shareExplain")}
      submitLabel={t("makeLink")}
      contacts={canShareContacts && { label: t("includeContacts") }}
      days={lifetimeThrough(endDate.slice(0, 10), today, 30)}
      {...rest}
    />
  );
}
