/*
 * Shows the print dialog for one registration badge. The badge yields both the drawn page and the
 * paper size, while the loading state of the drawing decides whether the note in the dialog
 * appears.
 */
import { PrintDialog } from "@/kit/print/PrintDialog";
import { Callout } from "@/kit/status/Callout";
import { LoadState } from "@/kit/status/LoadState";
import type { RegistrationBadge } from "../transport/registration-transport";
import { useRegistrationLabels } from "../useRegistrationLabels";
import { badgePaper } from "./badge-document";
import { useRegistrationBadgeDocument } from "./useRegistrationBadgeDocument";

interface BadgePrintModalProps {
  badge: RegistrationBadge;
  onClose: () => void;
}

export function BadgePrintModal({ badge, onClose }: BadgePrintModalProps) {
  const { t, nameOf } = useRegistrationLabels();
  const { page, ...drawn } = useRegistrationBadgeDocument(badge);
  // A count of 0 is shown as print 1 under the plain title; from 2 on, the title speaks of a
  // reprint.
  const title = badge.printNumber > 1 ? "print.titleReprint" : "print.title";
  return (
    <PrintDialog
      title={t(title, { name: nameOf(badge), number: badge.printNumber || 1 })}
      page={page}
      pageSize={badgePaper(badge)}
      onClose={onClose}
    >
      <p>{t(badge.size === "cr80" ? "print.hintCard" : "print.hintA6")}</p>
      <LoadState of={drawn} failedTitle={t("errors.loadTitle")}>
        {() => <Callout>{t("print.recorded")}</Callout>}
      </LoadState>
    </PrintDialog>
  );
}
