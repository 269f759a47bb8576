/*
 * Lays out a brand's tracking pixels in two columns: the guided Meta setup above a hand-kept list
 * of Meta pixels, and beside them the other networks. The manual list can be folded away, and its
 * reads and writes go through the brand itself. Saving it refreshes the same pixel path that the
 * guided card's status lies under.
 */
import { useState } from "react";
import { useTranslation } from "react-i18next";
import type { Brand } from "@/kernel/brands/brand";
import { FETCH_BRAND, UPDATE_BRAND } from "@/kernel/brands/brand-actions";
import { Button } from "@/kit/actions/Button";
import { Card } from "@/kit/layout/Card";
import { SectionHeader } from "@/kit/layout/SectionHeader";
import { MetaPixelsList } from "../MetaPixelsList";
import { NetworkPixelsPanel } from "../NetworkPixelsPanel";
import { GuidedMetaPixel } from "./GuidedMetaPixel";
import { pixelBase } from "./platform-pixels";

export function TrackingPixelsGroup({ brand }: { brand: Brand }) {
  const { t } = useTranslation("marketingPlatform", { keyPrefix: "trackingPixels" });
  // Pixels that are tracking aren't hidden.
  const [isManual, setManual] = useState(!!brand.pixels?.length);
  // The starting value of isManual is taken once per mount, so pixels added later don't unfold the
  // list. Folding it unmounts MetaPixelsList along with any state it holds. That list gets the
  // brand's pixels to show, but its read function fetches the brand again instead of relying on
  // the prop, and its write passes just the pixels field.
  return (
    <div className="tw:flex tw:flex-col tw:gap-4" data-walkthrough="marketing-platform-pixels">
      <SectionHeader level={2} title={t("groupTitle")} subtitle={t("groupSubtitle")} />
      <div className="tw:grid tw:grid-cols-1 tw:items-start tw:gap-4 tw:lg:grid-cols-2">
        <div className="tw:flex tw:flex-col tw:gap-4">
          <GuidedMetaPixel brand={brand} />
          <Card
            title={t("manualMetaTitle")}
            subtitle={t("manualMetaHint")}
            contentClassName="tw:flex tw:flex-col tw:gap-3"
          >
            <Button
              variant="tertiary"
              size="xs"
              fitContent
              aria-expanded={isManual}
              onClick={() => setManual(!isManual)}
            >
              {t(isManual ? "hideManualMeta" : "showManualMeta")}
            </Button>
            {isManual && (
              <>
                <p className="tw:text-sm tw:text-ink-soft">{t("manualMetaDedupeNote")}</p>
                <MetaPixelsList
                  pixels={brand.pixels}
                  read={async () => (await FETCH_BRAND(brand.id)).pixels}
                  write={(pixels) => UPDATE_BRAND(brand.id, { pixels })}
                  refreshes={{ path: pixelBase(brand.id) }}
                  savedText={t("metaSaved")}
                />
              </>
            )}
          </Card>
        </div>
        <Card title={t("otherNetworks")}>
          <NetworkPixelsPanel brand={brand} />
        </Card>
      </div>
    </div>
  );
}
