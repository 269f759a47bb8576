/*
 * Puts a brand's two kinds of pixel settings into cards that start closed. The Meta list works on
 * the brand itself: it reads by fetching the brand afresh and writes the whole list of pixels back
 * with UPDATE_BRAND. The network pixels are left entirely to their own panel.
 */
import { useTranslation } from "react-i18next";
import type { Brand } from "@/kernel/brands/brand";
import { FETCH_BRAND, UPDATE_BRAND } from "@/kernel/brands/brand-actions";
import { useHashScroll } from "@/kit/browser/useHashScroll";
import { useForm } from "@/kit/form/useForm";
import { CollapsibleCard } from "@/kit/layout/CollapsibleCard";
import { showToast } from "@/kit/popups/toast";
import { brandEditAnchors } from "@/kit/walkthrough/definitions/brands";
import { MetaPixelsList } from "./MetaPixelsList";
import { NetworkPixelsPanel } from "./NetworkPixelsPanel";
import { importFbPixelCode, type PixelCodes } from "./pixels/meta-pixels";

/** Stands in the brand's form, into whose code fields it can copy a pixel. */
export function MetaPixelsSection({ brand }: { brand: Brand }) {
  const { t } = useTranslation("brands", { keyPrefix: "metaPixels" });
  const form = useForm<PixelCodes>();
  useHashScroll();
  // The other direction, from the list into the surrounding form. Only the form's values change
  // here; the brand isn't written, so the toast tells of a copy and not of a save.
  function copyCode(code: string) {
    form.patch(importFbPixelCode(form.values, code));
    showToast(t("codeCopied"), "info");
  }
  return (
    <CollapsibleCard
      id="meta-pixels"
      title={t("title")}
      icon="target"
      closed
      data-walkthrough={brandEditAnchors.metaPixels}
    >
      <MetaPixelsList
        pixels={brand.pixels}
        read={async () => (await FETCH_BRAND(brand.id)).pixels}
        write={(pixels) => UPDATE_BRAND(brand.id, { pixels })}
        onCopyCode={copyCode}
      />
    </CollapsibleCard>
  );
}

export function TrackingPixelsSection({ brand }: { brand: Brand }) {
  const { t } = useTranslation("brands", { keyPrefix: "trackingPixels" });
  return (
    <CollapsibleCard title={t("title")} icon="traffic" closed data-walkthrough={brandEditAnchors.trackingPixels}>
      <NetworkPixelsPanel brand={brand} />
    </CollapsibleCard>
  );
}
