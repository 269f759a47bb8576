/*
 * Shows an email in a frame, either by having its blocks rendered through `useDesignPreview` or,
 * when the body is already a whole email, by framing that HTML as it stands. A design wins over
 * `body`, which counts only where the design is null.
 */
import { useTranslation } from "react-i18next";
import { PreviewFrame } from "@/kit/html/PreviewFrame";
import { RetryPanel } from "@/kit/status/RetryPanel";
import { Skeleton } from "@/kit/status/Skeleton";
import { isWholeEmail, type EmailDesignDocument } from "../design-document";
import { useDesignPreview } from "../designer/useDesignPreview";
import { asBlocks } from "./templates/template-rules";

interface EmailPreviewProps {
  brandId: string;
  designDocument: EmailDesignDocument | null;
  /** The plain editor's HTML, or a whole email that goes into no design. */
  body?: string;
  designId?: string | null;
  eventId?: string | number | null;
  isPaused?: boolean;
}

/** An email as it arrives, with example details. */
export function EmailPreview({ designDocument, body = "", isPaused, brandId, designId, eventId }: EmailPreviewProps) {
  const { t } = useTranslation("messaging", { keyPrefix: "builder" });
  const content = designDocument ?? asBlocks(body);
  const isWhole = !designDocument && isWholeEmail(body);
  // The hook has to run on every render, so it stands before the early return for empty content
  // and is switched off by `enabled` instead. Until there is HTML or an error, the skeleton shows.
  const preview = useDesignPreview(
    brandId,
    { kind: "content", content, designId, eventId },
    { enabled: !isPaused && !isWhole },
  );
  const html = isWhole ? body : preview.html;
  if (!content.blocks.length) return <p className="tw:text-ink-soft">{t("empty")}</p>;
  return (
    <>
      {preview.isError && <RetryPanel onRetry={preview.retry} />}
      {html ? (
        <PreviewFrame title={t("preview")} html={html} />
      ) : (
        !preview.isError && (
          <div aria-busy>
            <Skeleton className="tw:h-96 tw:w-full" />
          </div>
        )
      )}
    </>
  );
}
