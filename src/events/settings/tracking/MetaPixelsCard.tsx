/*
 * Shows the open event's Meta pixels in a collapsible card and saves changes to them directly
 * through saveSettings, not through form fields. The brand's pixels arrive as a prop and serve as
 * information: their ids are listed in a note, and MetaPixelsList receives them beside the event's
 * own.
 */
import { useTranslation } from "react-i18next";
import type { MetaPixel } from "@/kernel/brands/brand";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { useHashScroll } from "@/kit/browser/useHashScroll";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { comma } from "@/kit/values/sentences";
import { MetaPixelsList } from "@/marketing/MetaPixelsList";
import { Note } from "../cards/Note";
import { refreshOf, saveSettings } from "../event-save";

/**
 * Each write passes pixels as its one attribute, so unsaved edits to other settings don't go along
 * with it.
 */
export function MetaPixelsCard({ brandPixels }: { brandPixels: MetaPixel[] }) {
  const { t } = useTranslation("events");
  const event = useOpenEvent();
  useHashScroll();
  return (
    <CollapsibleCard
      id="meta-pixels"
      title={t("eventSettings.metaPixels")}
      icon="target"
      closed
      data-walkthrough="event-settings-meta-pixels"
    >
      <div className="tw:flex tw:flex-col tw:gap-3">
        <Note>{t("ticketAdvancedOptions.metaHint")}</Note>
        {brandPixels.length > 0 && (
          <Note>
            {t("eventTrackingPixels.brandPixelsNote")} {brandPixels.map(({ pixelId }) => pixelId).join(comma())}
          </Note>
        )}
        <MetaPixelsList
          pixels={event.pixels}
          brandPixels={brandPixels}
          write={(pixels) => saveSettings(event, { pixels })}
          refreshes={refreshOf(event)}
        />
      </div>
    </CollapsibleCard>
  );
}
