import { useFrameNavigation } from "../frame/navigation/navigation";
import type { Brand } from "./brand";
import { useBrand } from "./brand-service";

/** The brand of a page below "/brand/:id": loaded, and open to this user. `refreshBrand` renews it. */
export function useOpenBrand(): Brand {
  const { section } = useFrameNavigation();
  const { data: brand } = useBrand(section?.kind === "brand" ? section.id : undefined);
  if (!brand) throw new Error("useOpenBrand is for the pages of a brand.");
  return brand;
}
