import type { ComponentType } from "react";
import { useTranslation } from "react-i18next";
import { PermissionDeniedPage } from "@/kernel/roles/PermissionDeniedPage";
import { useMay } from "@/kernel/roles/useMay";
import { isRolloutFlagOn } from "@/kernel/rollout-flags";

/** A page of the console, or why it is closed: advertising isn't offered yet, or not to this role. */
export const withAdsAccess = (Page: ComponentType) =>
  function AdsAccess() {
    const { t } = useTranslation("ads");
    const reason = isRolloutFlagOn("ads") ? "accessDenied" : "notAvailable";
    if (useMay("brand.ads")) return <Page />;
    return <PermissionDeniedPage header={t(`${reason}.title`)} subHeader={t(`${reason}.description`)} />;
  };
