/*
 * Draws the home page's cards for events, brands and, for users who have access, the capital
 * portal. ManageCards decides which cards appear and supplies each one's button, while ManageCard
 * gives them a common frame and looks up its own title and description from the text key it is
 * given.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { canAccessCapitalPortal, CAPITAL_PORTAL_PATH } from "@/kernel/roles/capital-portal-access";
import { useAppSelector } from "@/kernel/store/store";
import { Button } from "@/kit/actions/Button";
import { Icon, type IconName } from "@/kit/icons/Icon";
import { SurfaceCard } from "@/kit/layout/SurfaceCard";
import { dashboardHomeWalkthrough } from "@/kit/walkthrough/definitions/account";

const { anchors } = dashboardHomeWalkthrough;

/**
 * The grid fits as many columns of at least 380px as it can: with a 12px gap, 800px holds two
 * (772px) but not three (1164px). The min(100%, 380px) keeps a card from overflowing a container
 * narrower than 380px.
 */
export function ManageCards() {
  const { t } = useTranslation("home");
  const user = useAppSelector((state) => state.auth.user);
  return (
    <div className="tw:grid tw:grid-cols-[repeat(auto-fit,minmax(min(100%,380px),1fr))] tw:gap-3">
      <ManageCard texts="manageEvents" icon="events" to="/events" anchor={anchors.manageEvents}>
        <Button as={Link} to="/events/new" startIcon={<Icon name="plus" />} className="tw:max-sm:px-3">
          {t("manageEvents.newEvent")}
        </Button>
      </ManageCard>
      <ManageCard texts="manageBrands" icon="brands" to="/brands" anchor={anchors.manageBrands}>
        <Button
          as={Link}
          to="/brands/new"
          variant="tertiary"
          startIcon={<Icon name="plus" />}
          className="tw:max-sm:px-3"
        >
          {t("manageBrands.newBrand")}
        </Button>
      </ManageCard>
      {canAccessCapitalPortal(user) && (
        <ManageCard texts="capitalPortal" icon="finance" to={CAPITAL_PORTAL_PATH}>
          <Button as={Link} to={CAPITAL_PORTAL_PATH} variant="tertiary">
            {t("capitalPortal.open")}
          </Button>
        </ManageCard>
      )}
    </div>
  );
}

interface ManageCardProps {
  /**
   * Key prefix in the home texts, not a text itself: "manageBrands" makes the card read
   * manageBrands.title and manageBrands.description, so a new card needs both keys.
   */
  texts: string;
  icon: IconName;
  to: string;
  /**
   * Walkthrough target of the card. When it is left out, as for the capital portal, React omits
   * the data attribute altogether.
   */
  anchor?: string;
  children: ReactNode;
}

/**
 * The title links to the section while the children bring their own action, so the two can lead to
 * different places, such as /events and /events/new.
 */
function ManageCard({ texts, icon, to, anchor, children }: ManageCardProps) {
  const { t } = useTranslation("home", { keyPrefix: texts });
  return (
    <SurfaceCard
      data-walkthrough={anchor}
      className="tw:relative tw:flex tw:flex-wrap tw:items-center tw:gap-3.5 tw:p-3.5 tw:transition tw:hover:border-line-strong tw:hover:shadow-raised tw:md:p-4"
    >
      <span className="tw:grid tw:size-11 tw:shrink-0 tw:place-items-center tw:rounded-card tw:bg-accent-soft tw:text-accent tw:max-sm:hidden">
        <Icon name={icon} size={22} />
      </span>
      <div className="tw:min-w-0 tw:grow tw:basis-40">
        <h2 className="tw:text-[15px] tw:font-semibold">
          <Link to={to} className="tw:stretched">
            {t("title")}
          </Link>
        </h2>
        <p className="tw:text-sm tw:text-ink-soft">{t("description")}</p>
      </div>
      <div className="tw:shrink-0">{children}</div>
    </SurfaceCard>
  );
}
