/*
 * Defines the shape of a cardholder record and turns it into what the screens show: a name, a
 * select option, a postal address, a URL path. The list is read in two ways. A paged query serves
 * page by page reading, and a second query runs that one through readPages and caches the joined
 * result under its own "all" key, from which names are looked up by id.
 */
import { queryOptions, useQuery } from "@tanstack/react-query";
import { id, moment, optional, record, text, type Infer } from "@/kernel/api/record";
import { readPages } from "@/kernel/cache/queries";
import { bankingKeys } from "../../banking-keys";
import { bankingPagedQuery } from "../../requests/banking-lists";

const Address = record({ streetAddress: text, city: text, state: text, postcode: text, countryCode: text });
type Address = Infer<typeof Address>;

const Fields = record({
  cardholderId: id,
  type: text,
  status: text,
  email: text,
  mobileNumber: text,
  individual: optional(record({ name: record({ firstName: text, lastName: text }), dateOfBirth: text })),
  address: optional(Address),
  postalAddress: optional(Address),
  createdAt: moment,
  updatedAt: moment,
});
export type Cardholder = Infer<typeof Fields>;

export const isBusinessOrDelegateCardholder = (type?: string): boolean => type === "BUSINESS" || type === "DELEGATE";

export function cardholderDisplayName(holder: Cardholder | undefined): string {
  // The chained defaults cover a missing holder and one without `individual`: both names become
  // "", the trimmed text is empty and the dash is returned.
  const { firstName = "", lastName = "" } = holder?.individual?.name ?? {};
  return `${firstName} ${lastName}`.trim() || "—";
}

export const cardholderOption = (holder: Cardholder) => ({
  value: holder.cardholderId,
  label: `${cardholderDisplayName(holder)} · ${holder.email}`,
});

/**
 * Empty parts drop out before each join, so "Perth", "" and "6000" give "Perth, 6000" without a
 * stray comma.
 */
export const formatCardholderAddress = ({ streetAddress, city, state, postcode, countryCode }: Address): string =>
  [streetAddress, [city, state, postcode].filter(Boolean).join(", "), countryCode].filter(Boolean).join("\n");

export const cardholderPath = ({ cardholderId }: Cardholder) => `cardholders/${encodeURIComponent(cardholderId)}`;

const cardholdersQuery = (brandId: string) =>
  bankingPagedQuery({ key: bankingKeys.cardholders(brandId), path: "cardholders", of: Fields, paging: "pageFromZero" });

/** For choosing among them, and for their names beside cards. */
export const allCardholdersQuery = (brandId: string) =>
  queryOptions({
    queryKey: bankingKeys.cardholders(brandId, "all"),
    async queryFn({ signal }) {
      const all = await readPages(cardholdersQuery(brandId), signal);
      // Keyed by id, so a holder that turns up on two pages appears once, with the values of the
      // later copy.
      return [...new Map(all.map((holder) => [holder.cardholderId, holder])).values()];
    },
  });

export function useCardholderName(brandId: string) {
  const { data } = useQuery(allCardholdersQuery(brandId));
  // While the list is loading, or when the id isn't in it, the name reads "—".
  return (holderId: string) => cardholderDisplayName(data?.find(({ cardholderId }) => cardholderId === holderId));
}
