import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { CheckboxField, SelectField } from "@/kit/form/fields";
import { DisclosurePanel } from "@/kit/layout/DisclosurePanel";
import { LINK_LIFETIMES, type ShareLink, type ShareLinkDraft } from "../share-links";
import { ShareLinkMadeNotice } from "../ShareLinkMadeNotice";

interface RoomingShareDialogProps {
  hotelName: string;
  canShareContacts: boolean;
  onShare: (draft: ShareLinkDraft) => Promise<ShareLink>;
  onClose: () => void;
}

/** Makes a link to a hotel's rooming list, and shows it this once. */
export function RoomingShareDialog({ hotelName, canShareContacts, onShare, onClose }: RoomingShareDialogProps) {
  const { t } = useTranslation("eventManagement");
  const [path, setPath] = useState<string>();
  const title = t("roomingList.shareTitle", { hotel: hotelName });
  if (path)
    return (
      <BaseModal
        isOpen
        size="sm"
        title={title}
        onClose={onClose}
        actions={
          <Button variant="tertiary" onClick={onClose}>
            {t("logistics.done")}
          </Button>
        }
      >
        <ShareLinkMadeNotice path={path} />
      </BaseModal>
    );

  return (
    <FormDialog
      size="sm"
      title={title}
      submitLabel={t("roomingList.makeLink")}
      draftName={false}
      isTrifle={() => true}
      initialValues={{ includeContacts: false, expiresInDays: 30 }}
      onSubmit={async (draft, { keepEditing }) => {
        const link = await onShare(draft);
        if (!link.path) return;
        setPath(link.path);
        // The dialog stays to show the address.
        keepEditing();
      }}
      onClose={onClose}
    >
      <p className="tw:m-0 tw:text-ink-soft">{t("roomingList.shareExplain")}</p>
      {canShareContacts && <CheckboxField name="includeContacts" label={t("roomingList.includeContacts")} />}
      <DisclosurePanel title={t("logistics.links.moreOptions")}>
        <SelectField
          name="expiresInDays"
          label={t("logistics.links.worksFor")}
          options={LINK_LIFETIMES.map((days) => ({ value: days, label: t("logistics.links.forDays", { days }) }))}
        />
      </DisclosurePanel>
    </FormDialog>
  );
}
