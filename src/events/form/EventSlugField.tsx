/*
 * Edits the slug of an event's address and shows the tools that go with a saved address. For a new
 * event the slug is offered from the name and start date. Once there is an `eventId`, no
 * suggestion is passed, and the copy, QR and optional embed buttons appear. The text and its error
 * come from the shared form values, while blur goes straight to Formik.
 */
import { useField } from "formik";
import { QrCode } from "lucide-react";
import { useTranslation } from "react-i18next";
import { AutoSlugField } from "@/kit/form/AutoSlugField";
import { AutoSlugFieldLabel } from "@/kit/form/AutoSlugFieldLabel";
import { Button } from "@/kit/actions/Button";
import { Clipboard } from "@/kit/actions/Clipboard";
import { DownloadQR } from "@/kit/actions/DownloadQR";
import { OverlayTrigger } from "@/kit/popups/OverlayTrigger";
import { showToast } from "@/kit/popups/toast";
import { EmbedCodeButton } from "./EmbedCodeButton";
import { SLUG_LIMIT, suggestSlug } from "./field-rules";
import { eventFormConfig, eventUrlPrefix, useIsVlDomain } from "./form-config";
import { useEventFields } from "./useEventFields";

interface SlugValues {
  displayName: string;
  startDate: string;
  slug: string;
}

/** The end of the event's address. Without `eventId` the event is new, and the slug follows its name and day. */
export function EventSlugField({ eventId, hint }: { eventId?: string; hint?: string }) {
  const { t } = useTranslation("events");
  const isVlDomain = useIsVlDomain();
  // A slug longer than SLUG_LIMIT is not stored at all: the form keeps the one before instead of a
  // cut one.
  const { values, updateField, errorOf } = useEventFields<SlugValues>();
  const [{ onBlur }] = useField("slug");
  // Stands between name and day in the suggestion: "Gala-5Mar2025" in general, "Gala5Mar2025" on
  // the partner domain.
  const separator = isVlDomain ? "" : "-";
  // The QR code encodes this prefix joined to the slug now in the form, so it changes with unsaved
  // edits too.
  const prefix = eventUrlPrefix();

  return (
    <div data-field-name="slug">
      <AutoSlugField
        id="eventSlug"
        required
        value={values.slug}
        baseUrl={prefix}
        separator={separator}
        otherSigns="_"
        suggestion={eventId ? null : suggestSlug(values.displayName, values.startDate, separator)}
        error={errorOf("slug")}
        hint={hint}
        changedHint={eventId && t("common:linkChanged")}
        onChange={(slug) => slug.length <= SLUG_LIMIT && updateField("slug", slug)}
        inputProps={{
          name: "slug",
          onBlur,
          endIcon: eventId && <QrButton eventId={eventId} url={prefix + values.slug} />,
        }}
        label={(parts) => (
          <span className="tw:flex tw:min-w-0 tw:items-start tw:gap-2">
            <AutoSlugFieldLabel {...parts} label={t(isVlDomain ? "eventForm.customUrl" : "eventForm.linkUrlSlug")} />
            {eventId && (
              <Clipboard text={parts.fullUrl} iconSize={16} tooltipText={t("onlineEventForm.copyEventUrl")} />
            )}
            {eventId && !!eventFormConfig().appearance?.showEmbedCodeButton && (
              <EmbedCodeButton slug={values.slug} copyTooltip={t("eventForm.copyEmbedCode")} />
            )}
          </span>
        )}
      />
    </div>
  );
}

/**
 * Wraps the button in the download control, which reports success or failure as a toast.
 */
function QrButton({ eventId, url }: { eventId: string; url: string }) {
  const { t } = useTranslation("events");
  // Serves as both the canvas id and the file name. For event 42 the file is
  // "event-url-qr-code-42.png"; the event id keeps the canvas ids of different events apart.
  const name = `event-url-qr-code-${eventId}`;
  return (
    <OverlayTrigger tooltip={t("eventForm.downloadQrCode")} placement="top">
      <span className="tw:-mr-2 tw:inline-flex">
        <DownloadQR
          value={url}
          size={256}
          canvasId={name}
          fileName={`${name}.png`}
          onDownloadSuccess={() => showToast(t("eventForm.qrDownloadSuccess"))}
          onDownloadError={() => showToast(t("eventForm.qrDownloadError"), "error")}
        >
          <Button
            variant="tertiary"
            size="icon-compact"
            aria-label={t("eventForm.downloadQrCode")}
            startIcon={<QrCode aria-hidden size={16} strokeWidth={1.75} />}
          />
        </DownloadQR>
      </span>
    </OverlayTrigger>
  );
}
