/*
 * Renders the section container for a tour's pages and puts a preview button in the header. The
 * tour comes from the frame's navigation; without a tour, or without a slug on it, the button is
 * left out and the pages still show.
 */
import { Eye } from "lucide-react";
import { useTranslation } from "react-i18next";
import type { Tour } from "@/kernel/brands/brand";
import { buildPublicEventUrl } from "@/kernel/events/event";
import { HeaderActions } from "@/kernel/frame/header/header-actions";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { SectionContainer } from "@/kernel/frame/SectionContainer";
import { Button } from "@/kit/actions/Button";
import { openWebAddress, WEB_PROTOCOLS } from "@/kit/values/web-address";

/**
 * Either sign of publication is enough: `published` being set, or a status of "published".
 */
const publicAddressOf = (tour: Tour) =>
  buildPublicEventUrl(tour, "tour", tour.published || tour.status === "published", tour.previewKey);

/** Stands around every page of a tour, and offers its public page from each. */
export function TourPage() {
  const { t } = useTranslation();
  const { tour } = useFrameNavigation().viewer;
  return (
    <>
      {tour?.slug && (
        <HeaderActions>
          <Button
            variant="tertiary"
            startIcon={<Eye aria-hidden size={16} />}
            onClick={() => openWebAddress(publicAddressOf(tour), WEB_PROTOCOLS)}
          >
            {t("preview")}
          </Button>
        </HeaderActions>
      )}
      <SectionContainer />
    </>
  );
}
