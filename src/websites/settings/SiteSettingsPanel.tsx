import { useMemo } from "react";
import type { PanelProps } from "../editor/panels";
import { useConflictChoice } from "../saving/ConflictChoiceProvider";
import { SiteSettingsForm } from "./SiteSettingsForm";
import { TravelSettingsSection } from "./TravelSettingsSection";

type Tell = (isSo: boolean) => void;

/** Two forms stand in the panel, which tells of itself while it is so of either. */
function joinParts(tell: Tell): Tell[] {
  const parts = new Set<number>();
  return [0, 1].map((part) => (isSo) => {
    if (isSo) parts.add(part);
    else parts.delete(part);
    tell(parts.size > 0);
  });
}

/** The website's settings, and for an event's website also what travel it offers. */
export function SiteSettingsPanel({ brandId, site, onUnsaved, onBusy, goTo }: PanelProps) {
  const { reloadTokens } = useConflictChoice();
  const [form, travel] = useMemo(() => {
    const [unsaved, busy] = [joinParts(onUnsaved), joinParts(onBusy)];
    return [0, 1].map((part) => ({ onUnsaved: unsaved[part]!, onBusy: busy[part]! }));
  }, [onUnsaved, onBusy]);
  const { eventId } = site;
  return (
    <div className="tw:flex tw:flex-col tw:gap-10">
      <SiteSettingsForm
        key={reloadTokens[`site:${site.id}`]}
        brandId={brandId}
        site={site}
        {...form!}
        onManageDomains={eventId ? undefined : () => goTo("domains")}
      />
      {eventId && <TravelSettingsSection key={`${brandId}:${eventId}`} eventId={eventId} {...travel!} />}
    </div>
  );
}
