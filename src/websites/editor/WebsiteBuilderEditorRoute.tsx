/*
 * Takes the site's id from the route and the brand's from useOpenBrand, and renders BuilderShell
 * with both.
 */
import { useParams } from "react-router";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { BuilderShell } from "./BuilderShell";

export function WebsiteBuilderEditorRoute() {
  const { siteId = "" } = useParams();
  return <BuilderShell brandId={useOpenBrand().id} siteId={siteId} />;
}
