import { useTranslation } from "react-i18next";
import { Navigate, useLocation, useParams } from "react-router";
import { useMay } from "@/kernel/roles/useMay";
import { PageNotice } from "@/kernel/frame/PageNotice";
import { legacySlugRedirect, sectionAddress, tabFromSlug } from "../sections";
import { useWorkspace } from "../useWorkspace";
import { useOpenableSections } from "./useOpenableSections";

/** Where the workspace's address leads that names no section with a page. */
export function SectionStart() {
  const { t } = useTranslation("eventOps");
  const { slug } = useParams();
  const { search } = useLocation();
  const { eventId } = useWorkspace();
  const isMember = useMay("event.workspace");
  // Show callers have no other.
  const [start = "show_day"] = useOpenableSections();
  const key = tabFromSlug(slug);
  const current = legacySlugRedirect(slug, search);

  if (current) return <Navigate replace to={`/event/${eventId}/management/${current}`} />;
  if (!key || (!isMember && key !== start)) return <Navigate replace to={sectionAddress(eventId, start)} />;
  return (
    <PageNotice iconName="upcoming" title={t(`sections.${key}`)}>
      {t("nav:notHereYet.message")}
    </PageNotice>
  );
}
