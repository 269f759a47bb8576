import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { CREATE_BRAND } from "@/kernel/brands/brand-actions";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useWrite } from "@/kernel/form/useWrite";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { BrandForm } from "./BrandForm";

export function NewSubBrandPage() {
  const { t } = useTranslation("brands");
  const parent = useOpenBrand();
  const navigate = useNavigate();
  const create = useWrite({
    write: CREATE_BRAND,
    success: t("pages.brandCreatedSuccess"),
    onSuccess: () => navigate("/brands"),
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
