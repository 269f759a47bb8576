/*
 * Shows a locked notice with a link to the home page, using the caller's texts or general ones in
 * their place.
 */
import type { ReactNode } from "react";
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { Button } from "@/kit/actions/Button";
import { PageNotice } from "../frame/PageNotice";

/**
 * An empty string counts as absent too, so the notice still gets its general title and text.
 */
interface PermissionDeniedProps {
  header?: ReactNode;
  subHeader?: ReactNode;
}

/** Stands in place of a page that the user may not open. */
export function PermissionDeniedPage({ header, subHeader }: PermissionDeniedProps) {
  const { t } = useTranslation();
  return (
    <PageNotice
      iconName="lock"
      title={header || t("permissionDenied")}
      actions={
        <Button as={Link} to="/" variant="tertiary">
          {t("notFoundPage.homepageLink")}
        </Button>
      }
    >
      {subHeader || t("noAccess")}
    </PageNotice>
  );
}
