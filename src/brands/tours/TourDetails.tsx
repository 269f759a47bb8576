/*
 * Edits the open tour with the shared form, which saves through `updateTour`. The promoter link
 * and the Shopify section go in as the form's children and get only the tour's id, not its values.
 */
import { useTranslation } from "react-i18next";
import { eventKeys } from "@/kernel/events/event-service";
import { useWrite } from "@/kernel/form/useWrite";
import { Card } from "@/kit/layout/Card";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { ShopifySection } from "../ShopifySection";
import { PromoterLink } from "../team/PromoterLink";
import { updateTour, useOpenTour } from "./tour-service";
import { TourForm } from "./TourForm";

export function TourDetails() {
  const { t } = useTranslation("events", { keyPrefix: "tours" });
  const tour = useOpenTour();
  // Fixes the tour's id, so callers pass only the edit. Its type is read from the second parameter
  // of `updateTour`, which makes the object built in `onSubmit` below follow any change there.
  const save = useWrite({
    write: (edit: Parameters<typeof updateTour>[1]) => updateTour(tour.id, edit),
    // Whoever opens events only through the tour can no longer open one that they have removed.
    refreshes: { path: "tours", queryKey: eventKeys.list },
    success: t("saved"),
  });
  return (
    <DashboardSectionShell width="focused" title={t("details")}>
      <TourForm tour={tour} onSubmit={(values, { saved }) => save({ values, saved })}>
        <Card title={t("inviteYourPromoters")}>
          <PromoterLink team={{ scope: "tour", id: tour.id }} />
        </Card>
        <ShopifySection type="tour" id={tour.id} />
      </TourForm>
    </DashboardSectionShell>
  );
}
