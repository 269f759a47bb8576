import { useTranslation } from "react-i18next";
import { useLocation } from "react-router";
import { PageHeader } from "@/kernel/frame/header/PageHeader";
import { useConciergePlace } from "./useConciergePlace";

/** Outside a brand the frame names no place. `trail` follows "Intelligence" and "Concierge", and ends in this page. */
export function ConciergeBreadcrumbs({ trail }: { trail: string[] }) {
  const { t } = useTranslation("concierge");
  const { isBelowBrand, addressOf } = useConciergePlace();
  const { pathname, search } = useLocation();
  if (isBelowBrand) return null;
  const crumbs = [t("breadcrumbIntelligence"), t("breadcrumbConcierge"), ...trail].map((label, index, all) =>
    index === all.length - 1 ? { label, path: pathname + search, isLast: true } : { label, path: addressOf("widgets") },
  );
  return (
    <div className="tw:mb-3 tw:text-sm tw:max-lg:hidden">
      <PageHeader breadcrumbs={crumbs} />
    </div>
  );
}
