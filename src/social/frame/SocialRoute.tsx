import type { ComponentType } from "react";
import { Navigate, useLocation } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { socialSectionsOf } from "@/kernel/roles/rights";
import { SocialLiveProvider } from "./SocialLiveProvider";

/** A section's page, which starts afresh for each brand and can follow what changes there. */
export function inSocial(Page: ComponentType): ComponentType {
  return function SocialSectionPage() {
    const { id } = useOpenBrand();
    return (
      <SocialLiveProvider key={id} brandId={id}>
        <Page />
      </SocialLiveProvider>
    );
  };
}

/** Leads to the first section that the user may open. */
export function SocialStartPage() {
  const { viewer } = useFrameNavigation();
  const { search } = useLocation();
  const [first] = socialSectionsOf(viewer);
  return <Navigate replace to={{ pathname: `/brand/${viewer.brand?.id}/social/${first}`, search }} />;
}

export function SeriesRedirect() {
  return <Navigate replace to={`/brand/${useOpenBrand().id}/event-series`} />;
}
