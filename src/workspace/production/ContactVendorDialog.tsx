/*
 * Asks for one text in a dialog and adds a vendor thread made from it to the vendorThreads
 * collection. What is known of the vendor is copied from the research result passed in, so the
 * user writes just the request. The thread that `add` returns goes to onAdded; if adding fails,
 * onAdded isn't called and the rejection reaches FormDialog.
 */
import { useTranslation } from "react-i18next";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { FormDialog } from "@/kernel/form/FormDialog";
import { TextAreaField } from "@/kit/form/fields";
import type { VendorOption } from "../research-results";
import { useCollection } from "../useCollection";
import { vendorThreads, type VendorThread } from "./vendor-threads";
import { isWorkspaceLive } from "../workspace-mode";

interface ContactVendorDialogProps {
  /**
   * Its name is stored unchanged as the thread's vendorName, by which FindVendorsDrawer and
   * ProductionPanel recognise a vendor who already has a thread. A missing email or website is
   * stored as null.
   */
  vendor: VendorOption;
  onAdded: (thread: VendorThread) => void;
  onClose: () => void;
}

/** Says what is needed from a vendor, which is what Orin's draft to them asks for. */
export function ContactVendorDialog({ vendor, onAdded, onClose }: ContactVendorDialogProps) {
  const { t } = useTranslation("eventManagement", { keyPrefix: "production.contact" });
  // Serves as the subject of the demonstration's draft; a live thread starts with no draft.
  const { displayName } = useOpenEvent();
  const { add } = useCollection(vendorThreads);
  return (
    <FormDialog
      title={t("title", { name: vendor.name })}
      submitLabel={t("draft")}
      initialValues={{ request: "" }}
      onSubmit={async ({ request }) =>
        onAdded(
          await add({
            vendorName: vendor.name,
            vendorCategory: vendor.category,
            vendorEmail: vendor.contactEmail ?? null,
            websiteUrl: vendor.websiteUrl ?? null,
            requestSummary: request.trim(),
            lastMessageAt: new Date().toISOString(),
            // In the demonstration nobody drafts it.
            draft: isWorkspaceLive ? null : { subject: displayName, body: request.trim() },
          }),
        )
      }
      onClose={onClose}
    >
      <TextAreaField
        isFirst
        name="request"
        label={t("request")}
        placeholder={t("placeholder")}
        rows={4}
        required={t("required")}
      />
    </FormDialog>
  );
}
