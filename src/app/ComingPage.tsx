import { useTranslation } from "react-i18next";
import { Link, Navigate, useLocation } from "react-router";
import { useDocumentTitle } from "@/kernel/document-title";
import { MissingSection } from "@/kernel/frame/MissingSection";
import { translateTitle, type CategoryGroup, type NavItem } from "@/kernel/frame/navigation/nav-item";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { NotFoundPage } from "@/kernel/frame/NotFoundPage";
import { PageNotice } from "@/kernel/frame/PageNotice";
import { PermissionDeniedPage } from "@/kernel/roles/PermissionDeniedPage";
import { useAppSelector } from "@/kernel/store/store";
import { Button } from "@/kit/actions/Button";
import { LoadingBar } from "@/kit/status/LoadingBar";

const isOffered = ({ visible, disabled }: NavItem) => visible && !disabled;

const pagesOfSection = (groups: CategoryGroup[]) =>
  groups.flatMap(({ visible = true, items }) => items.map((item) => ({ ...item, visible: visible && item.visible })));

/** Stands in for a page that the dashboard doesn't have yet. Users whose menus don't offer it are refused. */
export function ComingPage() {
  const { t } = useTranslation("nav");
  const { entries, groups, section } = useFrameNavigation();
  // Some entries of the main menu follow the user's roles on their events.
  const awaitsRoles = useAppSelector(({ events }) => !section && !events.fullReady && !events.failed);
  const pages = section
    ? pagesOfSection(groups).filter((page) => page.active)
    : entries.filter((entry) => entry.active).slice(-1);
  const page = pages.findLast(isOffered);
  const title = page && translateTitle(t, page);
  useDocumentTitle(title, section?.name);

  if (section && section.name === undefined) return <MissingSection section={section} />;
  if (pages.length && !page)
    return awaitsRoles ? <LoadingBar size="sm" className="tw:min-h-[60vh]" /> : <PermissionDeniedPage />;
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

/** An event's or brand's bare address leads to the first of its pages that the user may open. */
export function SectionStartPage() {
  const { groups, section } = useFrameNavigation();
  const { search } = useLocation();
  if (!section) return <NotFoundPage />;
  if (section.name === undefined) return <MissingSection section={section} />;
  const first = pagesOfSection(groups).find(isOffered);
  return first ? <Navigate to={first.href + search} replace /> : <PermissionDeniedPage />;
}
