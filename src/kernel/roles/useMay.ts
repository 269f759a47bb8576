import { useBrand } from "../brands/brand-service";
import { useFrameNavigation } from "../frame/navigation/navigation";
import { may, type Right } from "./rights";

/** Whether the user holds a right, on the open event, brand or tour where it needs one. */
export const useMay = (right: Right): boolean => may(useFrameNavigation().viewer, right);

/** The same on a brand, such as that of the open event: whoever manages an event may have no part in its brand. */
export function useMayInBrand(brandId: string, right: Right): boolean {
  const { user } = useFrameNavigation().viewer;
  const brand = useBrand(brandId).data;
  return may({ user, brand }, right);
}
