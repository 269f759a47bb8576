/*
 * Takes a picture for the site plan, either in place or inside a dialog that replaces the present
 * one. A chosen file is checked for size and for being a PDF before it is sent, and a refusal or a
 * failed upload shows as the uploader's error. Only a finished upload calls `onUploaded`, which is
 * how the dialog closes itself.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { BaseModal } from "@/kit/dialogs/BaseModal";
import { FileUploader } from "@/kit/files/FileUploader";
import { Callout } from "@/kit/status/Callout";
import { claimFailure } from "@/kernel/form/untold-failures";
import { siteMapWalkthrough } from "@/kit/walkthrough/definitions/site";
import { useSiteMapWrites, type SiteMap } from "../site-map";

const MEGABYTE = 1024 ** 2;
/**
 * 20 × 1024² is 20,971,520 bytes. A file of exactly that size is still taken.
 */
const MOST_BYTES = 20 * MEGABYTE;
/**
 * The uploader accepts PDFs besides these, so that choosing one leads to the explanation in
 * `take`.
 */
const PICTURES = ["image/png", "image/jpeg", "image/webp"];

interface SitePlanUploadFieldProps {
  eventId: string;
  map: SiteMap;
  onUploaded?: () => void;
}

/** Takes the picture that the site is drawn on. */
export function SitePlanUploadField({ eventId, map, onUploaded }: SitePlanUploadFieldProps) {
  const { t } = useTranslation("eventSiteMap");
  const { uploadPlan } = useSiteMapWrites(eventId);
  const [problem, setProblem] = useState<string>();

  async function take(file: File): Promise<void> {
    // Clears the message of the last attempt, so it doesn't stand beside a new upload.
    setProblem(undefined);
    if (file.size > MOST_BYTES) return setProblem(t("errors.codes.plan_too_large"));
    // The name is checked too, in either case of letters, because the reported type can differ:
    // "PLAN.PDF" sent as image/png is refused.
    if (file.type === "application/pdf" || /\.pdf$/i.test(file.name)) return setProblem(t("errors.codes.plan_pdf"));
    try {
      await uploadPlan({ map, file });
      onUploaded?.();
    } catch (failure) {
      // The dialog stays open after a failure, as `onUploaded` wasn't reached, and another file
      // can be chosen.
      setProblem(claimFailure(failure));
    }
  }

  return (
    <div data-walkthrough={siteMapWalkthrough.anchors.upload}>
      <FileUploader
        label={t("plan.choose")}
        subLabel={t("plan.formats")}
        accept={[...PICTURES, "application/pdf"]}
        placeholderIcon="plus"
        placeholderIconSize={20}
        busy={uploadPlan.isPending}
        error={problem}
        className="tw:min-h-[140px]"
        onFileSelect={(file) => void take(file)}
      />
    </div>
  );
}

/**
 * A successful upload and the cancel button end in the same `onClose`. The text above the uploader
 * depends on whether the map has a scale.
 */
export function ReplacePlanDialog({ onClose, ...upload }: SitePlanUploadFieldProps & { onClose: () => void }) {
  const { t } = useTranslation("eventSiteMap");
  return (
    <BaseModal
      isOpen
      size="md"
      title={t("plan.replaceTitle")}
      onClose={onClose}
      actions={
        <Button variant="tertiary" onClick={onClose}>
          {t("common.cancel")}
        </Button>
      }
    >
      <div className="tw:flex tw:flex-col tw:gap-4">
        <Callout>{t(upload.map.scale ? "plan.replaceWithScale" : "plan.replaceHint")}</Callout>
        <SitePlanUploadField {...upload} onUploaded={onClose} />
      </div>
    </BaseModal>
  );
}
