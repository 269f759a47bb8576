/*
 * Wraps a page so that it is rendered only if the open brand has the website builder, and
 * otherwise shows a notice with a link home. The check runs on each render, so the page follows a
 * change of the brand.
 */
import type { ComponentType } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { PageNotice } from "@/kernel/frame/PageNotice";
import { Button } from "@/kit/actions/Button";
import { useWebsiteBuilderAccess } from "./useWebsiteBuilderAccess";

/** A page of the website builder, which says so where the brand doesn't have that. */
export function withWebsiteBuilder(Page: ComponentType): ComponentType {
  // Each call of the outer function makes a new component type. Call it once, outside rendering,
  // or React would remount the page and lose its state.
  return function WebsiteBuilderPage() {
    const { t } = useTranslation("websiteBuilder");
    // When access is denied, `Page` is never mounted, so its own hooks and requests don't run.
    if (useWebsiteBuilderAccess().hasAccess) return <Page />;
    return (
      <PageNotice
        iconName="geographics"
        title={t("page.deniedTitle")}
        actions={
          <Button as={Link} to="/" variant="tertiary">
            {t("common:notFoundPage.homepageLink")}
          </Button>
        }
      >
        {t("access.featureGated")}
      </PageNotice>
    );
  };
}
