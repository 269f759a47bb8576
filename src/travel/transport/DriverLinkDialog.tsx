import { useState } from "react";
import { useTranslation } from "react-i18next";
import { FormDialog } from "@/kernel/form/FormDialog";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { CheckboxField, SelectField } from "@/kit/form/fields";
import { CollapsibleSection } from "@/kit/layout/CollapsibleSection";
import type { ShareLink, ShareLinkDraft } from "../share-links";
import { ShareLinkMadeNotice } from "../ShareLinkMadeNotice";

const LIFETIMES = [1, 3, 7, 14, 30];

interface DriverLinkDialogProps {
  drivers: string[];
  canShareContacts: boolean;
  onShare: (draft: ShareLinkDraft) => Promise<ShareLink>;
  onClose: () => void;
}

/** Makes a link to a driver's day, and then shows its address this once. */
export function DriverLinkDialog({ drivers, canShareContacts, onShare, onClose }: DriverLinkDialogProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "groundTransport" });
  const { t: common } = useTranslation("eventManagement", { keyPrefix: "logistics" });
  const [path, setPath] = useState<string>();

  if (path)
    return (
      <BaseModal
        isOpen
        size="sm"
        title={t("shareTitle")}
        shouldCloseOnOverlayClick={false}
        onClose={onClose}
        actions={
          <Button variant="tertiary" onClick={onClose}>
            {common("done")}
          </Button>
        }
      >
        <ShareLinkMadeNotice path={path} />
      </BaseModal>
    );

  return (
    <FormDialog
      size="sm"
      title={t("shareTitle")}
      submitLabel={t("makeLink")}
      cancelLabel={common("cancel")}
      draftName={false}
      isTrifle={() => true}
      initialValues={{ driver: drivers[0] ?? "", includeContacts: false, days: 7 }}
      onSubmit={async ({ driver, includeContacts, days }, { keepEditing }) => {
        const made = await onShare({ driverName: driver || null, includeContacts, expiresInDays: days });
        if (made.path) setPath(made.path);
        // The dialog stays to show the address.
        keepEditing();
      }}
      onClose={onClose}
    >
      <p className="tw:m-0 tw:text-ink-soft">{t("shareExplain")}</p>
      <SelectField
        name="driver"
        label={t("driver")}
        options={[...drivers.map((name) => ({ value: name, label: name })), { value: "", label: t("everyTrip") }]}
      />
      {canShareContacts && <CheckboxField name="includeContacts" label={t("includeContacts")} />}
      <CollapsibleSection title={common("links.moreOptions")} defaultOpen={false}>
        <SelectField
          name="days"
          label={common("links.worksFor")}
          options={LIFETIMES.map((days) => ({ value: days, label: common("links.forDays", { days }) }))}
        />
      </CollapsibleSection>
    </FormDialog>
  );
}
