/*
 * Shows one rendered email: who it is from, its subject, and its body either as HTML in a frame or
 * as plain text. The email comes from the parent, and the one thing kept here is which of the two
 * bodies is on view. A new preview therefore replaces the old one without switching the reader
 * back to the other body.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { LoadingBar } from "@/kit/status/LoadingBar";
import type { EmailPreview } from "./email-look";

interface EmailLookPreviewProps {
  preview: EmailPreview;
  /**
   * Passed separately, as EmailPreview carries just the subject and the two bodies.
   */
  senderName: string;
  /** The old preview stays until the new one is there. */
  isUpdating?: boolean;
}

export function EmailLookPreview({ preview, senderName, isUpdating = false }: EmailLookPreviewProps) {
  const { t } = useTranslation("eventEmailLook", { keyPrefix: "preview" });
  const [view, setView] = useState<"email" | "text">("email");
  const { subject, html, text } = preview;
  // The loading bar lies over the top edge of the body instead of above it, so the email doesn't
  // jump while it is being updated. The two bodies are alternatives: switching to text removes the
  // frame.
  return (
    <section
      aria-label={t("title")}
      data-walkthrough="em-email-look-preview"
      className="tw:flex tw:min-w-0 tw:flex-col tw:gap-3"
    >
      <dl className="tw:grid tw:grid-cols-[auto_minmax(0,1fr)] tw:gap-x-3 tw:gap-y-1 tw:text-sm">
        <dt className="tw:text-ink-soft">{t("from")}</dt>
        <dd className="tw:truncate">{senderName}</dd>
        <dt className="tw:text-ink-soft">{t("subject")}</dt>
        <dd className="tw:wrap-anywhere">{subject}</dd>
      </dl>
      <SegmentedSwitch
        size="small"
        ariaLabel={t("viewLabel")}
        options={[
          { value: "email", label: t("email") },
          { value: "text", label: t("text") },
        ]}
        value={view}
        onChange={setView}
      />
      <div className="tw:relative">
        {isUpdating && (
          <LoadingBar size="sm" title={t("updating")} className="tw:absolute tw:inset-x-0 tw:top-0 tw:bg-surface/85" />
        )}
        {view === "email" ? (
          <iframe
            title={t("frameTitle")}
            // Nothing in it may run, send, open or read anything.
            sandbox=""
            srcDoc={html}
            className="tw:block tw:h-[480px] tw:w-full tw:rounded-card tw:border tw:border-line tw:bg-white tw:md:h-[560px]"
          />
        ) : (
          <pre className="tw:max-h-[560px] tw:overflow-y-auto tw:rounded-card tw:border tw:border-line tw:p-4 tw:font-sans tw:text-sm tw:wrap-anywhere tw:whitespace-pre-wrap">
            {text}
          </pre>
        )}
      </div>
    </section>
  );
}
