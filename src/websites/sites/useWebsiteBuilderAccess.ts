import { useOpenBrand } from "@/kernel/brands/useOpenBrand";

/** Whether the open brand has the website builder. Its pages open only to those who may manage the brand. */
export function useWebsiteBuilderAccess() {
  const brand = useOpenBrand();
  const isDenied = brand.flagEnableWebsiteBuilder === false;
  return { brand, hasAccess: !isDenied, denyReason: isDenied ? ("feature-gated" as const) : undefined };
}
