/*
 * Renders the settings page of the open brand: its edit form, and below that the requests that
 * other brands have made to it. The form hands its attributes to a write that updates this brand
 * and then refreshes the event lists. BrandForm is keyed by the brand's id, so going to another
 * brand mounts a fresh form instead of carrying typed values over.
 */
import { useTranslation } from "react-i18next";
import { hasAgentAccess } from "@/assistant/agent-access";
import { UPDATE_BRAND } from "@/kernel/brands/brand-actions";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { eventKeys } from "@/kernel/events/event-service";
import { useWrite } from "@/kernel/form/useWrite";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { brandEditWalkthrough } from "@/kit/walkthrough/definitions/brands";
import { useWalkthrough } from "@/kit/walkthrough/useWalkthrough";
import { BrandForm } from "./BrandForm";
import { ListingRequests } from "./ListingRequests";

export function BrandDetails() {
  const { t } = useTranslation("brands");
  const brand = useOpenBrand();
  const { user } = useFrameNavigation().viewer;
  // Becomes BrandForm's onSubmit. The values have been through toBrandSave by then, so they hold
  // the changes and a few needed extras, not a whole brand.
  const save = useWrite({
    write: (values: object) => UPDATE_BRAND(brand.id, values),
    // Each event is listed with its brand's name.
    refreshes: { queryKey: eventKeys.list },
    success: t("pages.saved"),
  });
  useWalkthrough(brandEditWalkthrough);

  return (
    <DashboardSectionShell
      title={t("common:details")}
      subtitle={brand.parent && t("pages.subBrandOf", { name: brand.parent.displayName })}
      width="focused"
      secondaryActions={[
        hasAgentAccess(user) && { label: t("pages.revisitOnboarding"), to: `/brand/${brand.id}/onboarding` },
        { label: t("pages.createSubBrand"), startIcon: "plus", to: `/brand/${brand.id}/sub-brand` },
      ]}
    >
      <BrandForm key={brand.id} brand={brand} parent={brand.parent} submitLabel={t("pages.save")} onSubmit={save} />
      <ListingRequests brandId={brand.id} />
    </DashboardSectionShell>
  );
}
