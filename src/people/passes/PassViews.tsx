/*
 * Draws the links between the pages of the passes section and marks the current one. They follow
 * the order of PASS_VIEWS, and "passes" has the section's address without a `view`.
 */
import { SectionLinks } from "@/kit/tabs/SectionLinks";
import { hasVendorAllocations } from "@/site/VendorAllocationsList";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { usePassesLabels } from "../usePassesLabels";

const PASS_VIEWS = ["passes", "groups", "setup", "allocations"] as const;
type PassView = (typeof PASS_VIEWS)[number];

/** The section's pages: its passes, and what they are made of. */
export function PassViews({ current }: { current: PassView }) {
  const { t } = usePassesLabels();
  const { eventId, verticals, sectionName } = useWorkspace();
  // Allocations depend on the event's verticals, and go by the workspace's name for them.
  const views = PASS_VIEWS.filter((view) => view !== "allocations" || hasVendorAllocations(verticals));
  return (
    <SectionLinks
      label={t("title")}
      links={views.map((view) => ({
        to: sectionAddress(eventId, "passes", view === "passes" ? {} : { view }),
        label: view === "allocations" ? sectionName(view) : t(`views.${view}`),
        isCurrent: view === current,
      }))}
    />
  );
}
