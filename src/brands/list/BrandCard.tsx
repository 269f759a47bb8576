/*
 * Draws one brand as a list item: a picture area above, the parent and the brand's own name below.
 * The member's standing towards the brand is worked out first, as two flags, and these choose the
 * link targets, the badge and whether the parent is shown. The card keeps no state and fetches
 * nothing, so it follows the brand and the viewer it is given.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { asset } from "@/kernel/asset";
import type { Brand } from "@/kernel/brands/brand";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { may } from "@/kernel/roles/rights";
import { canOpenSocial, getBrandDestination, isSocialOnlyMember } from "@/kernel/roles/social-access";
import { Badge } from "@/kit/badges/Badge";
import { Icon } from "@/kit/icons/Icon";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";

export function BrandCard({ brand }: { brand: Brand }) {
  const { t } = useTranslation("brands", { keyPrefix: "brandsPage" });
  const { user } = useFrameNavigation().viewer;
  const { displayName, parent } = brand;
  // An empty logo falls through to imageURL. With neither, the building icon and a text take the
  // picture's place.
  const logo = asset(brand.logo || brand.imageURL);
  // Being limited to social work is not enough for the badge; the member must also be able to open
  // it. If not, the badge is absent and the parent link is shown.
  const isSocialWork = isSocialOnlyMember(brand) && canOpenSocial(brand);
  // The details would turn these members away.
  const onlyLooks = !isSocialOnlyMember(brand) && !may({ user, brand }, "brand.manage");

  // The picture is drawn twice: a blurred, enlarged copy fills the box, and the whole logo lies
  // uncropped on top. The copy has an empty alt, so a screen reader hears the name once.
  return (
    <SurfaceCard as="li" className="tw:relative tw:overflow-hidden tw:p-0 tw:hover:shadow-floating tw:md:p-0">
      <div className="tw:relative tw:flex tw:h-32 tw:flex-col tw:items-center tw:justify-center tw:gap-1 tw:overflow-hidden tw:bg-sunken tw:text-sm tw:text-ink-soft">
        {logo ? (
          <>
            <img
              src={logo}
              alt=""
              loading="lazy"
              className="tw:absolute tw:size-full tw:scale-125 tw:object-cover tw:blur-xl"
            />
            <img src={logo} alt={displayName} loading="lazy" className="tw:relative tw:size-full tw:object-contain" />
          </>
        ) : (
          <>
            <Icon name="building" size={28} />
            {t("noLogo")}
          </>
        )}
        {brand.exclusive && <Badge variant="orin" text={t("exclusive")} className="tw:absolute tw:top-3 tw:right-3" />}
      </div>
      <div className="tw:flex tw:flex-col tw:items-start tw:gap-1 tw:p-4">
        {parent && !isSocialWork && (
          <Link
            to={`/brand/${parent.id}/${onlyLooks ? "events" : "details"}`}
            className="tw:link tw:relative tw:z-1 tw:text-sm"
          >
            {parent.displayName}
          </Link>
        )}
        <h2 className="tw:text-base tw:font-semibold tw:wrap-anywhere">
          <Link to={onlyLooks ? `/brand/${brand.id}/events` : getBrandDestination(brand)} className="tw:stretched">
            {displayName}
          </Link>
        </h2>
        {isSocialWork && <Badge size="small" variant="silver" text={t("socialWorkAccess")} />}
      </div>
    </SurfaceCard>
  );
}
