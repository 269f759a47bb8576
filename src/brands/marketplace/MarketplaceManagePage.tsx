/*
 * Lets staff choose a brand and a vendor type, and edits the vendor profile of that pair. The
 * choice is held in the address rather than in state, so a reload or a shared link opens the same
 * profile. Until both parts are valid, a prompt stands in the editor's place.
 */
import { useTranslation } from "react-i18next";
import { Navigate, useSearchParams } from "react-router";
import { useMay } from "@/kernel/roles/useMay";
import { FieldRow } from "@/kit/form/Field";
import { FormControl } from "@/kit/form/FormControl";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { Select } from "@/kit/select/Select";
import { EmptyState } from "@/kit/status/EmptyState";
import { BrandPicker } from "../BrandPicker";
import { VENDOR_TYPES } from "./vendor";
import { VendorProfileEditor } from "./VendorProfileEditor";

export function MarketplaceManagePage() {
  const { t } = useTranslation("marketplace");
  const [params, setParams] = useSearchParams();
  const isStaff = useMay("staff");
  // The redirect comes after the hooks above it, which must run on each render.
  if (!isStaff) return <Navigate to="/" replace />;

  // Since the type in the address is looked up in this list, "collective" cannot be opened by
  // typing it there either.
  const types = VENDOR_TYPES.filter((type) => type !== "collective").map((value) => ({
    value,
    label: t(`vendorType.${value}`),
  }));
  // Only a whole positive number passes: "12" is kept, while "012", "0" and "12a" become "".
  const brandId = /^[1-9]\d*$/.exec(params.get("brand") ?? "")?.[0] ?? "";
  const type = types.find(({ value }) => value === params.get("type"));
  // setParams replaces the whole query, so both current values are written first and the choice
  // overrides its own.
  const pick = (choice: { brand?: string; type?: string }) =>
    setParams({ brand: brandId, type: type?.value ?? "", ...choice }, { replace: true });

  // The editor's key holds brand and type, so another choice mounts a new editor and no typed
  // value crosses over.
  return (
    <DashboardSectionShell
      width="focused"
      title={t("manage.title")}
      subtitle={t("manage.subtitle")}
      back={{ to: "/marketplace", label: t("title") }}
      walkthroughId="marketplace-manage-intro"
    >
      <FieldRow>
        <FormControl label={t("manage.pickBrand")} htmlFor="vendor-brand">
          <BrandPicker id="vendor-brand" value={brandId} onChange={(brand) => pick({ brand })} />
        </FormControl>
        <FormControl label={t("manage.pickType")} htmlFor="vendor-type">
          <Select
            id="vendor-type"
            placeholder={t("manage.pickTypePlaceholder")}
            options={types}
            value={type ?? null}
            onChange={(option) => pick({ type: option?.value ?? "" })}
          />
        </FormControl>
      </FieldRow>
      {brandId && type ? (
        <VendorProfileEditor key={`${brandId}/${type.value}`} brandId={brandId} vendorType={type.value} />
      ) : (
        <EmptyState
          iconName="basket"
          title={t("manage.startTitle")}
          description={t(brandId ? "manage.pickTypePrompt" : "manage.startBody")}
        />
      )}
    </DashboardSectionShell>
  );
}
