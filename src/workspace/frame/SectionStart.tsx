/*
 * Decides what to show for an address without a page, and the first case that fits wins: an old
 * slug is redirected, an unsettled list waits, an event not set up gets its first step, and an
 * unknown section leads to the start. What remains is a known section, which gets a notice.
 */
import { Suspense } from "react";
import { useTranslation } from "react-i18next";
import { Navigate, useLocation, useParams } from "react-router";
import { PageNotice } from "@/kernel/frame/PageNotice";
import { LoadingPanel } from "@/kit/status/LoadingPanel";
import { lazyPart } from "@/kit/lazy-part";
import { legacySlugRedirect, sectionAddress, tabFromSlug } from "../sections";
import { useWorkspace } from "../useWorkspace";
import { useSectionList } from "./useSectionList";

const SetupStartStep = lazyPart(
  async () => (await import("../set-up/SetupStartStep")).SetupStartStep,
  ["events", "eventSetupCopy"],
);

/** Where the workspace's address leads that names no section with a page. */
export function SectionStart() {
  const { t } = useTranslation("eventOps");
  const { slug } = useParams();
  const { search } = useLocation();
  const { eventId, sectionName, isMember } = useWorkspace();
  const { main, overview, isArranging } = useSectionList();
  const key = tabFromSlug(slug);
  // Show callers have no other.
  const start = (isMember && (main.find((each) => each === overview?.me?.landingSection) ?? main[0])) || "show_day";
  const current = legacySlugRedirect(slug, search);

  if (current) return <Navigate replace to={`/event/${eventId}/management/${current}`} />;
  if (!key && isArranging) return <LoadingPanel rows={4} />;
  // Only the bare address leads to the set-up; one that names a section goes on below.
  if (!slug && overview?.setup.onboardingStatus === "not_started" && overview.me?.runsEvent)
    return (
      <Suspense fallback={<LoadingPanel rows={4} />}>
        <SetupStartStep overview={overview} />
      </Suspense>
    );
  // Comparing with `start` keeps somebody who isn't a member from being redirected to the address
  // they are already at.
  if (!key || (!isMember && key !== start)) return <Navigate replace to={sectionAddress(eventId, start)} />;
  return (
    <PageNotice iconName="upcoming" title={sectionName(key)}>
      {t("nav:notHereYet.message")}
    </PageNotice>
  );
}
