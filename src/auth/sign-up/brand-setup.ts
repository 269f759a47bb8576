import type { TFunction } from "i18next";

export interface BrandSetup {
  displayName: string;
  legalEntity: string;
  address: string;
  city: string;
  state: string;
  zip: string;
  /** Empty until the address is picked from the search, or its country from the list. */
  countryCode: string;
  /** The address stands in its parts, picked or being typed by hand. Never sent. */
  showZipField: boolean;
}

export const emptyBrandSetup: BrandSetup = {
  displayName: "",
  legalEntity: "",
  address: "",
  city: "",
  state: "",
  zip: "",
  countryCode: "",
  showZipField: false,
};

const messages = {
  displayName: "brandNameRequired",
  legalEntity: "legalEntityRequired",
  address: "addressRequired",
  zip: "zipRequired",
} as const;

export function validateBrandSetup(values: BrandSetup, t: TFunction): Partial<Record<keyof BrandSetup, string>> {
  const errors: Partial<Record<keyof BrandSetup, string>> = {};
  for (const field of ["displayName", "legalEntity", "address", "zip"] as const)
    if (!values[field].trim()) errors[field] = t(`createBrandForm.validation.${messages[field]}`);
  if (!values.countryCode) errors.address = t("createBrandForm.validation.selectAddressFromList");
  return errors;
}
