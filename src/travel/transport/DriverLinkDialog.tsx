/*
 * Offers a form that makes a link for one driver or for every trip, with a lifetime reaching
 * beyond the last known pickup. The latest date among today, the shown day, the event's end and
 * all pickups sets that lifetime, and the answers go to `onShare` with the driver under
 * `driverName`.
 */
import { useTranslation } from "react-i18next";
import { useEventNow } from "@/artists/useEventNow";
import { usePlannedEvent } from "@/kernel/events/useOpenEvent";
import { shiftClock } from "@/kernel/format/wall-clock";
import { SelectField } from "@/kit/form/fields";
import { lifetimeThrough } from "@/workspace/link-lifetimes";
import { ShareLinkDialog } from "@/workspace/ShareLinkDialog";
import { useCollection } from "@/workspace/useCollection";
import type { ShareLink, ShareLinkDraft } from "../share-links/share-links";
import { pickupTimeOf, travelReservations } from "../travel-reservations";

interface DriverLinkDialogProps {
  /** The one that is shown, on which the link has to work as well. */
  day: string;
  /**
   * The first one is preselected. With none, the choice starts at every trip, whose empty value
   * reaches `onShare` as null.
   */
  drivers: string[];
  canShareContacts: boolean;
  onShare: (draft: ShareLinkDraft) => Promise<ShareLink>;
  onClose: () => void;
}

/** Makes a link to a driver's day. */
export function DriverLinkDialog({ day, drivers, canShareContacts, onShare, onClose }: DriverLinkDialogProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport" });
  const { endDate } = usePlannedEvent();
  const today = useEventNow().slice(0, 10);
  const pickups = useCollection(travelReservations).rows.map(pickupTimeOf);
  // Cut to ten characters, dates sort as text in order of time, and missing ones become empty and
  // sort first. With today the 3rd, the end on the 8th and a pickup on the 9th this is the 9th,
  // and the link lasts through the 10th.
  const lastDay = [today, day, endDate, ...pickups]
    .map((each) => each?.slice(0, 10) ?? "")
    .toSorted()
    .at(-1)!;
  return (
    <ShareLinkDialog
      kind="driver-day"
      title={t("shareTitle")}
      intro={t("shareExplain")}
      submitLabel={t("makeLink")}
      contacts={canShareContacts && { label: t("includeContacts") }}
      // The last trips may be after midnight.
      days={lifetimeThrough(shiftClock(lastDay, { days: 1 }), today)}
      more={{ driver: drivers[0] ?? "" }}
      onShare={({ driver, ...choices }) => onShare({ ...choices, driverName: driver || null })}
      onClose={onClose}
    >
      <SelectField
        name="driver"
        label={t("driver")}
        options={[...drivers.map((name) => ({ value: name, label: name })), { value: "", label: t("everyTrip") }]}
      />
    </ShareLinkDialog>
  );
}
