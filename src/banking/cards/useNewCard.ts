/*
 * Gathers the open brand, its cardholders, its card currencies and the starting values of a new
 * card, with the first currency as the default.
 */
import { useQuery } from "@tanstack/react-query";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useAppSelector } from "@/kernel/store/store";
import { cardCurrenciesOf } from "./card";
import { sharedCardValues } from "./card-requests";
import { allCardholdersQuery } from "./holders/cardholder";

/** What both dialogs that issue cards start from. */
export function useNewCard() {
  const brand = useOpenBrand();
  const user = useAppSelector((state) => state.auth.user);
  const currencies = cardCurrenciesOf(brand.country);
  // A user without a name is replaced by the brand's display name, or by "" if that is missing
  // too.
  const requester = `${user?.firstName ?? ""} ${user?.lastName ?? ""}`.trim() || (brand.displayName ?? "");
  const cardholders = useQuery(allCardholdersQuery(brand.id));
  return { brandId: brand.id, currencies, cardholders, shared: sharedCardValues(requester, currencies[0]) };
}
