/*
 * Frames the pages of a brand's social media with a title, links to the neighbouring sections and
 * a dialog that the address can open. The links come from the section's navigation group, cut down
 * to what the viewer may open. The dialog depends on the address and not on the section, so it
 * works the same on each page that uses this layout.
 */
import { useTranslation } from "react-i18next";
import { useLocation, useNavigate } from "react-router";
import { useFrameNavigation } from "@/kernel/frame/navigation/navigation";
import { may } from "@/kernel/roles/rights";
import { socialNavGroupForSection, type SocialSection } from "@/kernel/roles/social-sections";
import { useMay } from "@/kernel/roles/useMay";
import { whenWanted } from "@/kernel/when-wanted";
import { DashboardSectionShell, type DashboardSectionShellProps } from "@/kit/layout/DashboardSectionShell";
import { SectionLinks } from "@/kit/tabs/SectionLinks";
import { readPostUpdateParam, writePostUpdateParam } from "../post-update-address";
import { PUBLISH_TABS, usePublishTab } from "./publish-tabs";

interface SocialLayoutProps extends DashboardSectionShellProps {
  section: SocialSection;
}

/** The sections that are offered above a page. No menu holds the activity: it stands beside the home page, or else the inbox. */
function useSectionsBeside(section: SocialSection): SocialSection[] {
  const { viewer } = useFrameNavigation();
  const mayOpen = (each: SocialSection) => may(viewer, `brand.social.${each}`);
  // The group that takes in the activity: that of `overview` for viewers who may open it, else
  // that of `work`.
  const host = socialNavGroupForSection(mayOpen("overview") ? "overview" : "work");
  const group = section === "activity" ? host : socialNavGroupForSection(section);
  // The rights are checked last, so they apply to the added activity as well.
  return [...group.sections, ...(group === host ? (["activity"] as const) : [])].filter(mayOpen);
}

/** `DashboardSectionShell` for a section of the brand's social media, with its neighbours under the title. */
export function SocialLayout({ section, children, ...shell }: SocialLayoutProps) {
  const { t } = useTranslation("social");
  const brandId = useFrameNavigation().section?.id;
  const publishTab = usePublishTab();
  // `publish` gives one link for each of its tabs, and just the open tab's link is marked as
  // current. Other sections give one link each.
  const links = useSectionsBeside(section).flatMap((each) => {
    const to = `/brand/${brandId}/social/${each}`;
    const isCurrent = each === section;
    if (each !== "publish") return [{ to, label: t(`sections.${each}`), isCurrent }];
    return PUBLISH_TABS.map((tab) => ({
      to: `${to}?tab=${tab}`,
      label: t(`socialPublish:tabs.${tab}`),
      isCurrent: isCurrent && tab === publishTab,
    }));
  });
  // `shell` is spread after the title, so a title passed by the page wins. A single link would
  // lead nowhere new, so the row needs at least two.
  return (
    <DashboardSectionShell title={t(`sections.${section}`)} {...shell}>
      {links.length > 1 && <SectionLinks label={t("nav.sectionsAria")} links={links} />}
      {children}
      {brandId && <EventUpdateDoor brandId={brandId} />}
    </DashboardSectionShell>
  );
}

const EventUpdateDialog = whenWanted(
  async () => (await import("../updates/EventUpdateDialog")).EventUpdateDialog,
  ["socialEventUpdate", "socialAssistant", "socialPublish", "socialWork", "socialWorkflows"],
);

/** `?post_update=101` opens the event's update on every page. */
function EventUpdateDoor({ brandId }: { brandId: string }) {
  const { search, state } = useLocation();
  const navigate = useNavigate();
  const eventId = readPostUpdateParam(search);
  const mayPublish = useMay("brand.social.publish");
  // Without the right to publish, the address parameter has no effect.
  if (!eventId || !mayPublish) return null;
  // Replaces the history entry, so that going back doesn't open the dialog again, and passes on
  // the `state` that navigating would otherwise drop.
  const close = () => void navigate({ search: writePostUpdateParam(search, null) }, { replace: true, state });
  // The key mounts a new dialog for another event, so nothing entered for the last one carries
  // over.
  return <EventUpdateDialog key={eventId} brandId={brandId} eventId={String(eventId)} onClose={close} />;
}
