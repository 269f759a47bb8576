/*
 * Stands between a concierge screen and its content, and returns the children or a locked notice.
 * Staff pass first, then the platform's screens are closed to everybody else, and last the loaded
 * brand decides through the viewer's rights on it.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { isForbiddenError } from "@/kernel/api/http-errors";
import { useBrand } from "@/kernel/brands/brand-service";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { may } from "@/kernel/roles/rights";
import { EmptyState } from "@/kit/status/EmptyState";
import { LoadState } from "@/kit/status/LoadState";
import type { ConciergeScope } from "../concierge-widgets";

interface Props {
  scope: ConciergeScope;
  /** The refusal is all that the page shows. */
  isWholePage?: boolean;
  children: ReactNode;
}

/** Draws its children, and so lets them ask the server, only for the brand's owners and admins and for staff. */
export function ConciergeAccess({ scope, isWholePage, children }: Props) {
  const { t } = useTranslation("concierge");
  const { viewer } = useFrameNavigation();
  // Hooks can't be called conditionally, so the platform's screens call this too, with no brand
  // id.
  const brand = useBrand(scope.kind === "brand" ? scope.brandId : undefined);
  const denied = (description: string) => (
    <EmptyState
      iconName="lock"
      title={t("accessDenied")}
      titleAs={isWholePage ? "h1" : "h2"}
      description={description}
    />
  );

  // This comes before any look at the brand, so staff don't wait for it to load.
  if (may(viewer, "staff")) return children;
  if (scope.kind === "platform") return denied(t("accessDeniedPlatform"));
  // A forbidden brand never loads, so there is no display name to put in the notice.
  if (isForbiddenError(brand.error)) return denied(t("accessDeniedDetail", { brandName: t("thisBrand") }));
  return (
    <LoadState of={brand}>
      {(loaded) =>
        may({ ...viewer, brand: loaded }, "brand.manage")
          ? children
          : denied(t("accessDeniedDetail", { brandName: loaded.displayName }))
      }
    </LoadState>
  );
}
