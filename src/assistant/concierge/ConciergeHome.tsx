/*
 * Frames each concierge list with breadcrumbs, links to the sibling lists and the controls that
 * say whose records are shown. The choice of brand or platform isn't kept in state here: the
 * controls navigate, and `useConciergePlace` hands back the new scope. The children are drawn only
 * once a brand is known, where one is needed, and `ConciergeAccess` has let the viewer in.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { useNavigate } from "react-router";
import { brandSource } from "@/brands/BrandPicker";
import { SearchSelect } from "@/kernel/pickers/SearchSelect";
import { StaffOnlyBadge } from "@/kit/badges/StaffOnlyBadge";
import { SegmentedSwitch } from "@/kit/inputs/SegmentedSwitch";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import { EmptyState } from "@/kit/status/EmptyState";
import { SectionLinks } from "@/kit/tabs/SectionLinks";
import { ConciergeAccess } from "./ConciergeAccess";
import { ConciergeBreadcrumbs } from "./ConciergeBreadcrumbs";
import { PLATFORM_BASE, useConciergePlace } from "./useConciergePlace";

/**
 * The keys are also the last part of each list's address and the values that `active` accepts; the
 * values are translation keys. Their order is the order of the links.
 */
const RESOURCES = {
  widgets: "navWidgets",
  "external-sources": "navEventsOnOtherPlatforms",
  "reference-pages": "navReferencePages",
};

interface Props {
  active: keyof typeof RESOURCES;
  /** Shown in place of the children while there is a brand to pick. */
  pickBrand: string;
  children: ReactNode;
}

/** What stands around the concierge's three lists: the title, whose they are, and the way between them. */
export function ConciergeHome({ active, pickBrand, children }: Props) {
  const { t } = useTranslation("concierge");
  const navigate = useNavigate();
  const { brandId, scope, mode, isStaff, isBelowBrand, addressOf } = useConciergePlace();
  // The platform has widgets of its own, but no sources.
  const hasModes = isStaff && active === "widgets";
  // Only staff looking at the platform's widgets can do without a brand. The other two lists need
  // one even for staff.
  const needsBrand = !hasModes || mode === "brand";
  // Replaces the whole query. "?brand=" with nothing after it means brand mode with the brand
  // still to be picked, while no query at all means the platform.
  const show = (search: string) => void navigate(`${PLATFORM_BASE}/${active}${search}`);

  // Below a brand the address already names it, so the picker is left out there.
  const controls = (
    <>
      {hasModes && (
        <>
          <StaffOnlyBadge variant="icon" />
          <SegmentedSwitch
            ariaLabel={t("widgetScope")}
            options={[
              { value: "brand", label: t("brandMode") },
              { value: "platform", label: t("platformMode") },
            ]}
            value={mode}
            onChange={(next) => next !== mode && show(next === "brand" ? "?brand=" : "")}
          />
        </>
      )}
      {needsBrand && !isBelowBrand && (
        <div className="tw:w-64">
          <SearchSelect
            source={brandSource}
            ariaLabel={t("brandMode")}
            placeholder={t("searchForBrand")}
            value={brandId}
            onChange={(id: string) => show(`?brand=${id}`)}
          />
        </div>
      )}
    </>
  );

  // The key makes React mount the content afresh when the brand changes, so nothing held in the
  // old brand's list carries over to the next.
  return (
    <>
      <ConciergeBreadcrumbs trail={[t(RESOURCES[active])]} />
      <DashboardSectionShell title={t("intelligenceConcierge")} actions={controls}>
        <SectionLinks
          label={t("breadcrumbConcierge")}
          links={Object.entries(RESOURCES).map(([page, label]) => ({
            to: addressOf(page),
            label: t(label),
            isCurrent: page === active,
          }))}
        />
        {needsBrand && !brandId ? (
          <EmptyState iconName="brands" description={pickBrand} />
        ) : (
          <ConciergeAccess key={brandId} scope={scope}>
            {children}
          </ConciergeAccess>
        )}
      </DashboardSectionShell>
    </>
  );
}
