import { useTranslation } from "react-i18next";
import { useEventNow } from "@/artists/useEventNow";
import { SelectField } from "@/kit/form/fields";
import { lifetimeThrough } from "@/workspace/link-lifetimes";
import { ShareLinkDialog } from "@/workspace/ShareLinkDialog";
import type { ShareLink, ShareLinkDraft } from "../share-links/share-links";

interface DriverLinkDialogProps {
  /** On which the link has to work. */
  day: string;
  drivers: string[];
  canShareContacts: boolean;
  onShare: (draft: ShareLinkDraft) => Promise<ShareLink>;
  onClose: () => void;
}

/** Makes a link to a driver's day. */
export function DriverLinkDialog({ day, drivers, canShareContacts, onShare, onClose }: DriverLinkDialogProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport" });
  const today = useEventNow().slice(0, 10);
  return (
    <ShareLinkDialog
      title={t("shareTitle")}
      intro={t("shareExplain")}
      submitLabel={t("makeLink")}
      contacts={canShareContacts && { label: t("includeContacts") }}
      days={lifetimeThrough(day, today)}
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
