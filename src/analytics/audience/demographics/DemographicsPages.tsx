/*
 * Builds the tabbed demographics pages of an event and of a brand. Each page takes the id of
 * whichever is open and hands it, or an owner made from it, to the tab contents. The tabs for
 * likes, music and streaming come from one shared hook. The event page puts psychographics and
 * devices after them, while the brand page shows gender and interests side by side in its first
 * tab.
 */
import { useTranslation } from "react-i18next";
import { useOpenBrand } from "@/kernel/brands/useOpenBrand";
import { useOpenEvent } from "@/kernel/events/useOpenEvent";
import { DashboardSectionShell } from "@/kit/layout/DashboardSectionShell";
import type { AudienceOwner } from "../audience-service";
import { AudienceCategoryBrowser } from "../interests/AudienceCategoryBrowser";
import { EventDevices } from "./EventDevices";
import { EventOverview } from "./EventOverview";
import { GenderSection } from "./GenderSection";
import { EventAudiencePsychographics, InterestsSection } from "./Psychographics";

/**
 * Each entry is the tab's value, the section given to the browser and the end of the label key, so
 * a new one also needs a text under demographics.tabs.
 */
const SECTIONS = ["likes", "music", "streaming"] as const;

function useInterestTabs(owner: AudienceOwner) {
  const { t } = useTranslation("events");
  // The owner's id is the key, so switching to another event or brand mounts a fresh browser
  // instead of keeping the state of the previous one.
  return SECTIONS.map((section) => ({
    value: section,
    label: t(`demographics.tabs.${section}`),
    content: <AudienceCategoryBrowser key={owner.id} {...{ owner, section }} />,
  }));
}

export function EventDemographicsPage() {
  const { t } = useTranslation("events");
  const { id } = useOpenEvent();
  const owner = { type: "event", id } as const;
  return (
    <DashboardSectionShell
      title={t("demographics.title")}
      tabsPath={`/event/${id}/demographics`}
      tabs={[
        { value: "overview", label: t("demographics.tabs.ageAndGender"), content: <EventOverview eventId={id} /> },
        ...useInterestTabs(owner),
        {
          value: "psychographics",
          label: t("psychographics.title"),
          content: <EventAudiencePsychographics owner={owner} />,
        },
        { value: "devices", label: t("demographics.tabs.devices"), content: <EventDevices eventId={id} /> },
      ]}
    />
  );
}

export function BrandDemographicsPage() {
  const { t } = useTranslation("events");
  const { id } = useOpenBrand();
  const owner = { type: "brand", id } as const;
  const overview = (
    <div className="tw:grid tw:grid-cols-1 tw:gap-4 tw:lg:grid-cols-2">
      <GenderSection owner={owner} />
      <InterestsSection owner={owner} />
    </div>
  );
  return (
    <DashboardSectionShell
      title={t("demographics.title")}
      tabsPath={`/brand/${id}/demographics`}
      tabs={[
        { value: "overview", label: t("demographics.tabs.overview"), content: overview },
        ...useInterestTabs(owner),
      ]}
    />
  );
}
