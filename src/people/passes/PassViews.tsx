import { SectionLinks } from "@/kit/tabs/SectionLinks";
import { sectionAddress } from "@/workspace/sections";
import { useWorkspace } from "@/workspace/useWorkspace";
import { usePassesLabels } from "../usePassesLabels";

export const PASS_VIEWS = ["passes", "groups", "setup"] as const;
export type PassView = (typeof PASS_VIEWS)[number];

/** The section's pages: its passes, and what they are made of. */
export function PassViews({ current }: { current: PassView }) {
  const { t } = usePassesLabels();
  const { eventId } = useWorkspace();
  return (
    <SectionLinks
      label={t("title")}
      links={PASS_VIEWS.map((view) => ({
        to: sectionAddress(eventId, "passes", view === "passes" ? {} : { view }),
        label: t(`views.${view}`),
        isCurrent: view === current,
      }))}
    />
  );
}
