/*
 * Shows a running upload as a progress row, and below it a notice for each file that failed, with
 * a way to retry or dismiss it. It holds no state: the counts and the failures come from the
 * caller, which must update them when a callback fires.
 */
import { useTranslation } from "react-i18next";
import { Button } from "@/kit/actions/Button";
import { RouteLeavingGuard } from "@/kit/dialogs/RouteLeavingGuard";
import { Callout } from "@/kit/status/Callout";
import { ProgressRow } from "@/kit/status/ProgressRow";
import { labelled } from "@/kit/values/labelled";

export interface FailedUpload {
  name: string;
  reason: string;
}

/**
 * Generic so that a caller can keep more on its failures than a name and a reason; the callbacks
 * hand back the very object that was passed in.
 */
interface UploadProgressProps<Failed> {
  done: number;
  all: number;
  failed: readonly Failed[];
  onRetry: (failed: Failed) => void;
  onDismiss: (failed: Failed) => void;
}

/** How far the adding of files has come, and each that couldn't be added. */
export function UploadProgress<Failed extends FailedUpload>(props: UploadProgressProps<Failed>) {
  const { done, all, failed, onRetry, onDismiss } = props;
  // The row and the leaving guard are mounted while done is below all. That also keeps 0 out of
  // the division, since 0 of 0 shows neither; 1 of 4 gives 25 percent.
  const { t } = useTranslation("eventManagement", { keyPrefix: "documents" });
  return (
    <>
      {done < all && (
        <>
          <ProgressRow label={t("adding")} percent={(done / all) * 100} count={`${done} / ${all}`} />
          <RouteLeavingGuard routerWillLeave={() => false} header={t("leaveTitle")} content={t("leaveBody")} />
        </>
      )}
      {failed.map((upload, place) => (
        <Callout key={place} role="alert" iconName="error-circle" onDismiss={() => onDismiss(upload)}>
          <span>{labelled(upload.name, upload.reason)}</span>
          <Button
            size="xs"
            variant="tertiary"
            onClick={() => {
              // The old notice is dismissed before the new attempt starts, so a retry doesn't run
              // beside its own earlier failure.
              onDismiss(upload);
              onRetry(upload);
            }}
          >
            {t("retry")}
          </Button>
        </Callout>
      ))}
    </>
  );
}
