/*
 * Renders the page for making a brand under the open one. BrandForm gets the open brand as its
 * parent and no brand to edit, so it starts with the parent's country and sends the parent's id
 * along. After the brand is created, the viewer goes on to the list of brands.
 */
import { useTranslation } from "react-i18next";
import { useGoOn } from "@/kernel/lists/useGoOn";
import { CREATE_BRAND } from "@/kernel/brands/brand-actions";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useWrite } from "@/kernel/form/useWrite";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { BrandForm } from "./BrandForm";

export function NewSubBrandPage() {
  const { t } = useTranslation("brands");
  // The brand in the address is the parent, not the one being made: at /brand/10/sub-brand it is
  // brand 10.
  const parent = useOpenBrand();
  const goOn = useGoOn();
  const create = useWrite({
    write: CREATE_BRAND,
    success: t("pages.brandCreatedSuccess"),
    onSuccess: () => goOn("/brands"),
  });
  return (
    <DashboardSectionShell
      title={t("pages.newSubBrandTitleFor", { name: parent.displayName })}
      back={{ to: `/brand/${parent.id}/details`, label: t("common:details") }}
      width="focused"
    >
      <BrandForm parent={parent} submitLabel={t("pages.createSubBrand")} onSubmit={create} />
    </DashboardSectionShell>
  );
}
