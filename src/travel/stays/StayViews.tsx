/*
 * Links the two accommodation pages and marks the current one. Hotels are the default view, so
 * their address carries no `view` parameter; only blocks add one, which keeps a single address for
 * each page.
 */
import { useTranslation } from "react-i18next";
import { SectionLinks } from "@/kit/tabs/SectionLinks";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";

/** The section's pages: where people stay, and the rooms that are held. */
export function StayViews({ current }: { current: "hotels" | "blocks" }) {
  const { t } = useTranslation("eventHotelBlocks", { keyPrefix: "views" });
  const { eventId } = useWorkspace();
  return (
    <SectionLinks
      label={t("label")}
      links={(["hotels", "blocks"] as const).map((view) => ({
        to: sectionAddress(eventId, "accommodation", view === "blocks" ? { view } : {}),
        label: t(view),
        isCurrent: view === current,
      }))}
    />
  );
}
