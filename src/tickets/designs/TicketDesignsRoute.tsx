/*
 * Opens one design when the address holds its id and the brand's library otherwise, and sends
 * people who may not see designs to the brand's details.
 */
import { Navigate, useParams } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";
import { useMay } from "@/kernel/roles/useMay";
import { DesignLibrary } from "./DesignLibrary";
import { TicketDesigner } from "./TicketDesigner";

export function TicketDesignsRoute() {
  const brandId = useOpenBrand().id;
  const { designId } = useParams();
  const isVisible = useMay("brand.ticketDesigns");
  const page = { brandId, showStaffOnlyBadge: !isRolloutFlagOn("ticketDesigner") };
  if (!isVisible) return <Navigate to={`/brand/${brandId}/details`} replace />;
  // The keys remount the page for another brand or design, so state such as the previewed event
  // isn't carried over.
  return designId ? (
    <TicketDesigner key={`${brandId}/${designId}`} {...page} designId={designId} />
  ) : (
    <DesignLibrary key={brandId} {...page} />
  );
}
