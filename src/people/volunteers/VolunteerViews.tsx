import { SectionLinks } from "@/kit/tabs/SectionLinks";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { useVolunteeringLabels } from "../useVolunteeringLabels";

const VIEWS = ["applications", "volunteers", "hours"] as const;

/** The section's pages: who wants to help, who does, and how much they have given. */
export function VolunteerViews({ current }: { current: (typeof VIEWS)[number] }) {
  const { t } = useVolunteeringLabels();
  const { eventId } = useWorkspace();
  return (
    <SectionLinks
      label={t("title")}
      links={VIEWS.map((view) => ({
        to: sectionAddress(eventId, "volunteers", view === "applications" ? {} : { view }),
        label: t(`views.${view}`),
        isCurrent: view === current,
      }))}
    />
  );
}
