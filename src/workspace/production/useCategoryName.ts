import { useTranslation } from "react-i18next";
import { capitalised } from "@/kit/values/capitalised";

/** Names what a vendor does, also where the server has a word for it that nobody here knows. */
export function useCategoryName() {
  const { t } = useTranslation("eventManagement", { keyPrefix: "production.categories" });
  return (category: string): string => t(category, { defaultValue: capitalised(category.replaceAll("_", " ")) });
}
