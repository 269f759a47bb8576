/*
 * Two routes that show the same ExternalSourcesPanel, one for events and one for knowledge, inside
 * ConciergeHome. The brand comes from useConciergePlace, which reads it from the address, and is
 * an empty string while no brand is chosen.
 */
import { useTranslation } from "react-i18next";
import { ConciergeHome } from "../ConciergeHome";
import { useConciergePlace } from "../useConciergePlace";
import { ExternalSourcesPanel } from "./ExternalSourcesPanel";

export function ConciergeExternalSourcesRoute() {
  const { t } = useTranslation("concierge");
  return (
    <ConciergeHome active="external-sources" pickBrand={t("pickBrandForSources")}>
      <ExternalSourcesPanel brandId={useConciergePlace().brandId} kind="events" />
    </ConciergeHome>
  );
}

export function ConciergeReferencePagesRoute() {
  const { t } = useTranslation("concierge");
  return (
    <ConciergeHome active="reference-pages" pickBrand={t("pickBrandForReferences")}>
      <ExternalSourcesPanel brandId={useConciergePlace().brandId} kind="knowledge" />
    </ConciergeHome>
  );
}
