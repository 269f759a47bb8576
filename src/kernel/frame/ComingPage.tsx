/*
 * Shows a notice under the name and icon of the navigation entry that is active, so the reader
 * sees which page is meant. With no active entry it falls back to a general title and the
 * "upcoming" icon.
 */
import { useTranslation } from "react-i18next";
import { Link } from "react-router";
import { useDocumentTitle } from "../document-title";
import { translateTitle } from "./navigation/nav-item";
import { useFrameNavigation } from "./navigation/navigation";
import { PageNotice } from "./PageNotice";
import { Button } from "@/kit/actions/Button";

/** Stands in for a page that the dashboard doesn't have yet. */
export function ComingPage() {
  const { t } = useTranslation("nav");
  const { entries, groups, section } = useFrameNavigation();
  // Within a section the items of its groups are searched, elsewhere the top entries. When several
  // are active, the last in order wins.
  const page = (section ? groups.flatMap(({ items }) => items) : entries).findLast(({ active }) => active);
  const title = page && translateTitle(t, page);
  useDocumentTitle(title, section?.name);

  return (
    <PageNotice
      iconName={page?.img ?? "upcoming"}
      title={title ?? t("notHereYet.title")}
      actions={
        <Button as={Link} to="/" variant="tertiary">
          {t("common:notFoundPage.homepageLink")}
        </Button>
      }
    >
      {t("notHereYet.message")}
    </PageNotice>
  );
}
